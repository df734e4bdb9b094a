#pragma once

#include <memory>
#include <string>

#include "engine/object/Classes.h"

namespace Engine {

// Something authored, found by its address: the path below content/bundles, "Props/Jar.prefab". One instance
// is shared by all who use it, and may carry state of the run. Point at it with Pin, which keeps it loaded.
class Asset : public Object {
    LAMPLIT_OBJECT(Asset, ())

public:
    std::string address;
    // What "Art/ui.asset#Panel" means: the part of this name. Absent when it has none; raises what is
    // wrong with one that it has.
    virtual Pin<Asset> Part(const std::string& name) { return {}; }
    // For who looks for mistakes: makes all parts that else wait until somebody wants them.
    virtual void MakeParts() {}
};

// Plain text (.txt, .json).
class TextAsset : public Asset {
    LAMPLIT_OBJECT(TextAsset, (Asset))

public:
    std::string text;
};

// One load: asked for now, answered in a later frame.
class AssetRequest {
public:
    const std::string address;
    explicit AssetRequest(std::string address) : address(std::move(address)) {}

    bool isDone() const { return done; }
    bool isValid() const { return !released; }
    // Absent until done, after Release, and when the load failed.
    template <class T>
    Pin<T> Result() const {
        return result.template As<T>();
    }
    // The asset itself stays while anything uses it.
    void Release() {
        released = true;
        result = nullptr;
    }

private:
    friend class Assets;
    Pin<Object> result;
    bool done = false, released = false;
};
using AssetHandle = std::shared_ptr<AssetRequest>;

}  // namespace Engine
