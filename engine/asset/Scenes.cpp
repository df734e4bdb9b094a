#include "engine/asset/Scenes.h"

#include <malloc.h>

#include <deque>
#include <memory>
#include <optional>

#include "engine/asset/Assets.h"
#include "engine/asset/Slices.h"
#include "engine/asset/Template.h"
#include "engine/object/Log.h"

namespace Engine {

namespace {

// One thing after another: each is asked in every frame whether it is done.
std::deque<std::function<bool()>> changes;
int stepsLeft = 0;  // of what is added, in this frame

bool Replace(const std::string& name) {
    auto file = Assets::Get<Template>("Scenes/" + name + ".scene");
    if (!file) return false;
    malloc_trim(0);  // what earlier ones have left, before this one takes its own
    std::vector<std::string> others;
    for (auto& scene : World::scenes())
        if (!World::isKept(*scene)) others.push_back(scene->name);
    for (auto& other : others) World::RemoveScene(other);
    World::activeScene(World::AddScene(name));
    return Guarded(name, [&] {
        for (auto& object : file->Build())
            if (object) object->SetActive(true);
    });
}

// A scene that comes to others, which are played meanwhile: in so many steps that no frame is held up.
class Addition {
public:
    explicit Addition(std::string name) : name(std::move(name)) {}

    // Whether it is over; `stands` then tells whether it worked.
    bool Continue() {
        if (!slices && !Begin()) return true;
        Scene *before = &World::activeScene(), *own = World::FindScene(name);
        if (!own) return stands = false, true;  // removed meanwhile
        World::activeScene(*own);
        bool isMade = !slices->Continue();
        World::activeScene(*before);
        if (!isMade) return false;
        for (int count = 0; count < woken && next < asleep.size(); count++, next++)
            if (asleep[next]) Guarded(name, [&] { asleep[next]->SetActive(true); });
        return next == asleep.size();
    }
    bool stands = false;

private:
    static constexpr int made = 8, woken = 8;  // objects a step

    bool Begin() {
        stands = World::FindScene(name);
        auto file = stands ? nullptr : Assets::Get<Template>("Scenes/" + name + ".scene");
        if (!file) return false;
        World::AddScene(name);
        slices.emplace([this, file] {
            try {
                asleep = file->Build([this] {
                    if (++count % made == 0) slices->Rest();
                });
                stands = true;
            } catch (const std::exception& failure) {
                Log::Error(name, ": ", failure.what());
            }
        });
        return true;
    }

    const std::string name;
    int count = 0;
    std::vector<Ref<SceneObject>> asleep;
    size_t next = 0;
    std::optional<Slices> slices;
};

}  // namespace

void Scenes::Load(const std::string& name, bool additive, std::function<void(bool)> answer) {
    auto addition = additive ? std::make_shared<Addition>(name) : nullptr;
    changes.push_back([=] {
        while (addition && !addition->Continue())
            if (isWatched() && --stepsLeft <= 0) return false;
        bool stands = addition ? addition->stands : Replace(name);
        if (answer) answer(stands);
        return true;
    });
}

void Scenes::Unload(const std::string& name, std::function<void()> answer) {
    changes.push_back([=] {
        World::RemoveScene(name);
        if (answer) answer();
        return true;
    });
}

void Scenes::FinishLoads(int steps) {
    stepsLeft = steps;
    for (size_t count = changes.size(); count > 0 && !changes.empty(); count--) {
        auto next = changes.front();
        bool isOver = true;
        Guarded("scene", [&] { isOver = next(); });
        if (!isOver) return;
        if (!changes.empty()) changes.pop_front();
    }
}

void Scenes::Clear() {
    changes.clear();
}

}  // namespace Engine
