#include "game/flow/SceneCtrl.h"

#include "engine/asset/Assets.h"
#include "engine/navigation/NavMesh.h"
#include "engine/navigation/Navigation.h"
#include "engine/render/Atmosphere.h"
#include "engine/time/Tween.h"
#include "framework/core/events/Announce.h"
#include "framework/core/loading/GameScene.h"
#include "framework/core/loading/Loading.h"
#include "framework/core/loading/MatLoader.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/waits/Async.h"
#include "framework/core/waits/Voter.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/UILoading.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"

const std::vector<std::string> SceneSetting::scene{
    "Scenes_00_day",   "Scenes_00_Night",  "Scenes_01_Blood", "Scenes_01_Day",   "Scenes_01_Night",
    "Scenes_02_Night", "Scenes_03_Blood",  "Scenes_03_Night", "Scenes_04_Blood", "Scenes_04_Night",
    "Scenes_05_Blood", "Scenes_05_Night",  "Scenes_06_Blood", "Scenes_06_Night", "Scenes_07_dongxue",
    "Scenes_08_muxue", "Scenes_09_yanglou"};

void SceneCtrl::StartBattle(EnterNodeType) {
    LoadComplete = Step(&SceneCtrl::CloseLoading);
    for (auto* address : {"Art/battle.asset", "Art/icons.asset"})
        if (auto atlas = Assets::Get<SpriteAtlas>(address)) pictures.emplace_back(atlas)->Send();
}

void SceneCtrl::CloseLoading() {
    Loading::Close(UILoading::uiLoading, LoadingKey::EnterBattle);
    LoadComplete = nullptr;
    BattleController::NextFinishAction("LoadComplete");
}

void SceneCtrl::OnNodeEnter(NodeBase& node, EnterNodeType) {
    auto* task = dynamic_cast<TaskNode*>(&node);
    if (!task) return;
    auto& piece = task->nodeSetting.bgm;
    auto playing = AudioManager::BGMProxy();
    bool goesOn =
        playing && playing->status() == AudioSourceStatus::Playing && playing->GetCurPlayName() == piece;
    if (!piece.empty() && !goesOn) AudioManager::PlayMusic(piece);
    if (!task->nodeSetting.loadScene.empty() || !task->nodeSetting.unloadScene.empty())
        loadScene = Step(&SceneCtrl::LoadNodeScenes);
}

void SceneCtrl::LoadNodeScenes() {
    loadScene = nullptr;
    ChangeScene(*BattleController::currNode(), [] { BattleController::NextFinishAction("loadScene"); });
}

void SceneCtrl::ChangeScene(const std::vector<std::string>& changeList, std::function<void()> callback) {
    std::vector<std::string> add, remove;
    for (auto& entry : changeList) {
        if (entry.starts_with('+')) add.push_back(entry.substr(1));
        if (entry.starts_with('-')) remove.push_back(entry.substr(1));
    }
    ChangeScene(add, remove, std::move(callback));
}

void SceneCtrl::ChangeScene(const TaskNode& node, std::function<void()> callback) {
    std::vector<std::string> changes;
    auto mark = [&](const std::vector<SceneSetting>& scenes, char usual) {
        for (auto& [runtimeLoad, name] : scenes) {
            bool isMarked = name.starts_with('+') || name.starts_with('-');
            changes.push_back(isMarked ? name : usual + name);
        }
    };
    mark(node.nodeSetting.loadScene, '+');
    mark(node.nodeSetting.unloadScene, '-');
    ChangeScene(changes, std::move(callback));
}

Method SceneCtrl::ChangeScene(std::vector<std::string> addScene, std::vector<std::string> removeScene,
                              std::function<void()> callback) {
    std::function<bool()> isFree = [this] { return !isLoad; };
    if (isLoad) co_await Async::WaitUntil(isFree, this);
    isLoad = true;

    auto removed = New<Voter>(int(removeScene.size()));
    for (auto& name : removeScene) {
        if (std::erase(currScene, name))
            GameScene::UnLoad(name, [removed] { removed->Add(); });
        else
            removed->Add();
    }
    std::function<bool()> areRemoved = [removed] { return removed->count() >= removed->maxCount(); };
    if (!areRemoved()) co_await Async::WaitUntil(areRemoved, this);

    std::string active;
    auto added = New<Voter>(int(addScene.size()));
    for (auto& name : addScene) {
        if (name.starts_with('*')) active = name = name.substr(1);
        if (std::find(currScene.begin(), currScene.end(), name) != currScene.end()) {
            added->Add();
            continue;
        }
        currScene.push_back(name);
        GameScene::LoadAdditive(name, [added] { added->Add(); });
    }
    std::function<bool()> areAdded = [added] { return added->count() >= added->maxCount(); };
    if (!areAdded()) co_await Async::WaitUntil(areAdded, this);
    std::function<bool()> isWalkable = [] { return !Navigation::isGrowing(); };
    if (!isWalkable()) co_await Async::WaitUntil(isWalkable, this);
    std::erase_if(currScene, [](auto& name) { return !GameScene::IsLoaded(name); });  // told in the log
    if (!active.empty()) Enter(active);

    Announce(Events::LoadSceneEvent);
    if (callback) Guarded("after a change of scenes", callback);
    Assets::ReleaseUnused();
    isLoad = false;
}

void SceneCtrl::Enter(const std::string& scene) {
    const char* const change = "EnterAir";
    if (Tweens::Any(change) && comes) static_cast<Air&>(*comes) = air;
    Tweens::Kill(change);
    Air before = Atmosphere::current();
    GameScene::SetActiveScene(scene);
    if (Loading::isAnyOpen()) return;
    comes = Ref<Atmosphere>(Atmosphere::current());
    air = *comes;
    static_cast<Air&>(*comes) = before;
    Tweens::Start(1.2f, [now = comes, before, then = air](
                            float t, bool) { static_cast<Air&>(*now) = Air::Between(before, then, t); })
        .Unscaled()
        .With(*comes)
        .Id(change);
}

void SceneCtrl::SwitchFog(const Ref<TaskNode>& node, int index, float fadeTime) {
    GameDebug::LogError("切雾效", index);
    if (!node || index < 0 || index >= int(node->nodeSetting.frog.size())) return;
    auto& fog = node->nodeSetting.frog[index];
    auto& air = Atmosphere::current();
    bool isLinear = fog.fogMode == FogMode::Linear;
    if (!isLinear) air.fogFrom = air.fogTo = 0;
    if (isLinear && air.fogTo == 0) air.fogFrom = fog.End, air.fogTo = 4 * fog.End;  // it draws near
    Tweens::Kill("SwitchFog");
    Tweens::Start(fadeTime,
                  [air = Ref<Atmosphere>(air), to = fog, isLinear, low = Color(), high = Color(),
                   from = Vector3()](float t, bool begin) mutable {
                      auto move = [t](float start, float end) { return start + (end - start) * t; };
                      if (begin) {
                          low = air->fogLow, high = air->fogHigh;
                          from = {air->fogEverywhere, air->fogFrom, air->fogTo};
                      }
                      air->fogLow = Color::Lerp(low, to.fogColor, t);
                      air->fogHigh = Color::Lerp(high, to.fogColor, t);
                      air->fogEverywhere = move(from.x, isLinear ? 0 : to.density);
                      if (isLinear) air->fogFrom = move(from.y, to.Start), air->fogTo = move(from.z, to.End);
                  })
        .SetEase(fog.fadeCurve)
        .Unscaled()
        .With(air)
        .Id("SwitchFog");
}

void SceneCtrl::SwitchSkyBox(const std::string& name) {
    SkyLook& now = Atmosphere::current();
    if (name.empty()) {
        now.moonRadius = now.hazeStrength = 0;
        return;
    }
    MatLoader::LoadMaterial(name, [](const Pin<Material>& material) {
        auto sky = material.As<NightSky>();
        if (!sky) return;
        SkyLook& now = Atmosphere::current();
        SkyLook next = *sky;
        if (!next.moonPaper) next.moonPaper = now.moonPaper;
        if (!next.shadowStrip) next.shadowStrip = now.shadowStrip;
        now = next;
    });
}

void SceneCtrl::BakeNav(std::function<void()> callback) {
    if (auto ways = World::FindComponent<NavMesh>()) ways->Build();
    if (callback) callback();
}

void SceneCtrl::ExitBattle(OutGameStation) {
    Async::StopAsync(this);
}

void SceneCtrl::Save() {
    std::string names;
    for (auto& scene : currScene) names += (names.empty() ? "" : "|") + scene;
    SaveStore::Write(SaveKey::SceneLoad, names, SaveKey::SceneGroup);
}
