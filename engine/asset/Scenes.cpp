#include "engine/asset/Scenes.h"

#include <deque>

#include "engine/asset/Assets.h"
#include "engine/asset/Template.h"
#include "engine/object/Log.h"

namespace Engine {

static std::deque<std::function<void()>> queue;

static bool LoadNow(const std::string& name, bool additive) {
    auto file = Assets::Get<Template>("Scenes/" + name + ".scene");
    if (!file) return false;
    if (!additive) {
        std::vector<std::string> others;
        for (auto& scene : World::scenes())
            if (!World::isKept(*scene)) others.push_back(scene->name);
        for (auto& other : others) World::RemoveScene(other);
    }
    Scene* before = additive ? &World::activeScene() : nullptr;
    Scene& scene = World::AddScene(name);
    World::activeScene(scene);
    bool built = Guarded(name.c_str(), [&] { file->Build(); });
    if (before) World::activeScene(*before);
    return built;
}

void Scenes::Load(const std::string& name, bool additive, std::function<void(bool)> answer) {
    queue.push_back([name, additive, answer = std::move(answer)] {
        bool loaded = LoadNow(name, additive);
        if (answer) answer(loaded);
    });
}

void Scenes::Unload(const std::string& name, std::function<void()> answer) {
    queue.push_back([name, answer = std::move(answer)] {
        World::RemoveScene(name);
        if (answer) answer();
    });
}

void Scenes::FinishLoads() {
    for (size_t count = queue.size(); count > 0 && !queue.empty(); count--) {
        auto next = std::move(queue.front());
        queue.pop_front();
        Guarded("scene", next);
    }
}

void Scenes::Clear() {
    queue.clear();
}

}  // namespace Engine
