#pragma once

#include <functional>
#include <string>

#include "engine/time/Method.h"

namespace Module {
using namespace Engine;

// The game's scenes by name. While one loads, the screens take no touches.
class GameScene : public Object {
public:
    // The callback comes later, always: isLoaded tells whether it worked.
    static Ref<GameScene> Load(const std::string& name,
                               std::function<void()> callback = nullptr);  // replaces all others
    static Ref<GameScene> LoadAdditive(const std::string& name, std::function<void()> callback = nullptr);
    static void UnLoad(const std::string& name, std::function<void()> callback = nullptr);
    // It receives new objects and gives the light.
    static void SetActiveScene(const std::string& name, bool resetProbe = false);
    static bool IsLoaded(const std::string& name);
    static void Clear();

    explicit GameScene(std::string name) : name(std::move(name)) {}
    const std::string name;
    bool isLoaded = false, isLoading = false;

private:
    enum class LoadMode { Single, Additive };
    static Ref<GameScene> Load(const std::string& name, LoadMode mode, std::function<void()> callback);
    Method Complete(bool frozen, std::function<void()> callback);
};

}  // namespace Module
