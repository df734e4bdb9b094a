/*
 * Loads and unloads scenes by name and keeps one GameScene record per requested name in a shared
 * map until Clear. Both public loads run into the private Load, which starts the engine's load
 * only when the scene is neither loaded nor on its way, and then lets Complete wait for the end.
 * The flags isLoaded and isLoading on the records steer all of this. After each load or unload the
 * object pools are told, so that they drop what went with a scene.
 */
#include "framework/core/loading/GameScene.h"

#include <map>

#include "engine/asset/Assets.h"
#include "engine/asset/Scenes.h"
#include "engine/object/Log.h"
#include "engine/object/World.h"
#include "framework/core/loading/ObjectPool.h"
#include "framework/core/run/Above.h"
#include "framework/core/waits/Async.h"

namespace Module {

static std::map<std::string, Pin<GameScene>> known;
static const char freezeKey[] = "LoadScene";

static Pin<GameScene> Find(const std::string& name) {
    auto found = known.find(name);
    return found == known.end() ? nullptr : found->second;
}

Ref<GameScene> GameScene::Load(const std::string& name, std::function<void()> callback) {
    return Load(name, LoadMode::Single, std::move(callback));
}

Ref<GameScene> GameScene::LoadAdditive(const std::string& name, std::function<void()> callback) {
    return Load(name, LoadMode::Additive, std::move(callback));
}

// A second call while the scene loads starts nothing and only waits for the same end. Only the
// call that began the load freezes the UI, so freeze and unfreeze stay in pairs.
Ref<GameScene> GameScene::Load(const std::string& name, LoadMode mode, std::function<void()> callback) {
    auto& scene = known[name];
    if (!scene) scene = New<GameScene>(name);
    bool begins = !scene->isLoaded && !scene->isLoading;
    if (begins) {
        Above::freezeUI(freezeKey);
        scene->isLoading = true;
        // Who wants one of the others from now on loads it again.
        for (auto& [other, one] : known)
            if (mode == LoadMode::Single) one->isLoaded = false;
        // The capture copies the Pin out of the map's slot, so the record outlives a Clear that
        // happens during the load.
        Scenes::Load(name, mode == LoadMode::Additive, [scene = scene](bool loaded) {
            scene->isLoaded = loaded;
            scene->isLoading = false;
            for (auto& [other, one] : known)  // they went, or stay because this one failed
                if (!(one == scene) && !one->isLoading) one->isLoaded = World::FindScene(other);
        });
    }
    scene->Complete(begins, std::move(callback));
    return scene;
}

// Runs the callback after a failed load too, and under Guarded. The UI is released last, when
// callback and pools are done.
Method GameScene::Complete(bool frozen, std::function<void()> callback) {
    std::function<bool()> arrived = [this] { return !isLoading; };
    co_await Async::WaitUntil(arrived);
    if (callback) Guarded(name.c_str(), callback);
    ObjectPool::OnSceneChanged();
    if (frozen) Above::unFreezeUI(freezeKey);
}

// A name without a record ends here, and its callback is not called.
void GameScene::UnLoad(const std::string& name, std::function<void()> callback) {
    auto scene = Find(name);
    if (!scene) return;
    scene->isLoaded = false;  // who wants it from now on loads it again
    Scenes::Unload(name, [scene, callback = std::move(callback)] {
        scene->isLoaded = false;
        if (callback) Guarded(scene->name.c_str(), callback);
        ObjectPool::OnSceneChanged();
        Assets::ReleaseUnused();
    });
}

void GameScene::SetActiveScene(const std::string& name, bool) {
    if (!IsLoaded(name)) return;
    if (Scene* scene = World::FindScene(name)) World::activeScene(*scene);
}

bool GameScene::IsLoaded(const std::string& name) {
    auto scene = Find(name);
    return scene && scene->isLoaded;
}

void GameScene::Clear() {
    known.clear();
}

}  // namespace Module
