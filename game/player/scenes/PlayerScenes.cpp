#include "game/player/scenes/PlayerScenes.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/Loading.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "game/data/DataMgr.h"
#include "game/flow/BattleController.h"
#include "game/flow/SceneCtrl.h"
#include "game/player/Player.h"
#include "game/player/scenes/PlayerScene.h"

void PlayerScenes::OnCreated() {
    excDamageK = ExtendUtil::ToFloat(DataMgr::CommonData2(33038).value);
}

void PlayerScenes::AssMonster(const Ref<IMonster>& monster) {
    if (!monster || !player->weaponManager->FindWeapon(WeaponType::MeleeWeapon)) return;
    auto scene = PlayerScene::Take(*player, PlayerScene::Ass, monster);
    if (!scene) return;
    Damage blow;
    blow.damage = 1000;
    scene->whenOver = [=, scene = Ref<PlayerScene>(scene)] {
        bool isAbsorbed = scene && scene->timeline && scene->timeline->type != TimeLineType::Ass;
        if (monster) monster->AssEnd(blow, isAbsorbed);
    };
    scene->kills = monster->Ass(blow);
    scene->Ask(
        [&](auto& timelines, auto& answer) { timelines.GetAssTimeline(*monster, scene->kills, answer); });
}

void PlayerScenes::ExcuteMonster(const Ref<IMonster>& monster) {
    if (!monster) return;
    auto scene = PlayerScene::Take(*player, PlayerScene::Excute, monster);
    if (!scene) return;
    Damage blow;
    blow.damage = std::trunc(monster->maxHp() * excDamageK + player->playerAtt.assDamage);
    scene->whenOver = [=] {
        if (monster) monster->ExcEnd(blow);
    };
    scene->kills = monster->Exc(blow);
    scene->Ask(
        [&](auto& timelines, auto& answer) { timelines.GetExcuteTimeline(*monster, scene->kills, answer); });
}

void PlayerScenes::GetoutMonster(const Ref<IMonster>& monster) {
    if (!monster) return;
    if (auto scene = PlayerScene::Take(*player, PlayerScene::GetOut, monster))
        scene->Ask([&](auto& timelines, auto& answer) { timelines.GetGetoutTimeline(*monster, answer); });
}

bool PlayerScenes::PlayStoryTimeline(const std::string& key, std::function<void()> callback) {
    auto scene = PlayerScene::Take(*player, PlayerScene::Story);
    if (!scene) return false;
    scene->key = key;
    scene->whenOver = std::move(callback);
    BeginStory(scene);
    return true;
}

Method PlayerScenes::BeginStory(Pin<PlayerScene> scene) {
    while (player->waitTimelinePlay) co_await Async::WaitForEndOfFrame(this);
    auto timelines = BattleController::GetCtrl<TimelineCtrl>();
    auto timeline = timelines ? timelines->GetStoryTimeline(scene->key) : Ref<TimelineController>();
    if (!timeline) Log::Info("there is no story ", scene->key);
    scene->Play(timeline);
}

void PlayerScenes::RemoveSeal(const Ref<Transform>& animPoint, const Ref<SceneObject>& prop) {
    auto scene = PlayerScene::Take(*player, PlayerScene::RemoveSeal);
    if (!scene) return;
    scene->place = animPoint;
    scene->prop = prop;
    scene->Ask([](auto& timelines, auto& answer) { timelines.GetRemoveSealTimeline(answer); });
}

void PlayerScenes::DengLongInteraction(const Ref<SceneObject>& prop, std::function<void()> callback) {
    auto scene = PlayerScene::Take(*player, PlayerScene::DengLong);
    if (!scene) return;
    scene->place = prop->transform();
    scene->prop = prop;
    scene->whenOver = std::move(callback);
    scene->Ask([](auto& timelines, auto& answer) { timelines.GetDengLongTimeline(answer); });
}

void PlayerScenes::Rowing(const Ref<SceneObject>& prop) {
    auto scene = PlayerScene::Take(*player, PlayerScene::Rowing);
    if (!scene) return;
    scene->prop = prop;
    scene->instead = [] { Log::Error("没有找到对应的划船动画"); };
    BeginStory(scene);
}

void PlayerScenes::RunLogical(RunLogicalName logical, const std::vector<std::string>& args) {
    if (args.empty()) return;
    if (logical == RunLogicalName::Flash) FlashPlayer(ExtendUtil::ToInt(args[0]));
    if (logical == RunLogicalName::PlayerAudio) EventCenter::Dispatch(Events::ComeNewScene, args[0]);
    if (logical == RunLogicalName::TimeLine) PlayStoryTimeline(args[0]);
}

Method PlayerScenes::FlashPlayer(int index) {
    LoadingScreen screen("PlayerFlash", "PlayerFlash");
    co_await Async::WaitforSecondsRealTime(1, this);
    std::function<bool()> isThere = [] {
        auto scenes = BattleController::GetCtrl<SceneCtrl>();
        return !scenes || !scenes->isLoad;
    };
    co_await Async::WaitUntil(isThere, this);
    auto node = BattleController::currNode();
    if (auto point = node ? node->GetPlayerFlashPoint(index) : Ref<Transform>()) player->Place(*point);
}
