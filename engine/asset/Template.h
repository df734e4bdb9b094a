#pragma once

#include <filesystem>

#include "engine/asset/Asset.h"
#include "engine/object/World.h"

namespace Engine {

// Scene objects written as JSON: one object with its children (.prefab) or the objects of a scene (.scene).
// docs/content.md tells how to write one.
class Template : public Asset {
    LAMPLIT_OBJECT(Template, (Asset))

public:
    static Pin<Asset> Load(const std::string& address, const std::filesystem::path& file);

    // "Jar(Clone)" below the parent, keeping its place below it. Parameters stand in for the template's own.
    SceneObject& Instantiate(SceneObject* parent = nullptr, const Json& parameters = Json::object());
    // The objects of a scene file, into the active scene. They sleep until the caller activates what is
    // returned, in this order. `made` is told of each object, however deep it stands.
    std::vector<Ref<SceneObject>> Build(std::function<void()> made = [] {});
    // An upper room's hand in what was built, before any of it comes to life.
    static inline std::function<void(SceneObject&)> complete = [](SceneObject&) {};

    const std::shared_ptr<const std::string>& text() const { return source; }
    const Json& json() const { return root; }

private:
    std::shared_ptr<const std::string> source;
    Json root;
};

}  // namespace Engine
