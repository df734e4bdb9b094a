// The scenes that the player takes part in.
#include "framework/core/events/EventKeys.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"
#include "game/player/scenes/PlayerScene.h"

void Player::AssMonster(const Ref<IMonster>& monster) {
    if (!monster || !weaponManager->FindWeapon(WeaponType::MeleeWeapon)) return;
    auto scene = PlayerScene::Take(*this, PlayerScene::Ass, monster);
    if (!scene) return;
    Damage blow;
    blow.damage = 1000;
    scene->whenOver = [=, scene = Ref<PlayerScene>(scene)] {
        bool isAbsorbed = scene && scene->timeline && scene->timeline->type != TimeLineType::Ass;
        if (monster) monster->AssEnd(blow, isAbsorbed);
    };
    bool kills = monster->Ass(blow);
    scene->Ask([&](auto& timelines, auto& answer) { timelines.GetAssTimeline(*monster, kills, answer); });
}

void Player::ExcuteMonster(const Ref<IMonster>& monster) {
    if (!monster) return;
    auto scene = PlayerScene::Take(*this, PlayerScene::Excute, monster);
    if (!scene) return;
    Damage blow;
    blow.damage = std::trunc(monster->maxHp() * excDamageK + playerAtt.assDamage);
    scene->whenOver = [=] {
        if (monster) monster->ExcEnd(blow);
    };
    bool kills = monster->Exc(blow);
    scene->Ask([&](auto& timelines, auto& answer) { timelines.GetExcuteTimeline(*monster, kills, answer); });
}

void Player::GetoutMonster(const Ref<IMonster>& monster) {
    if (!monster) return;
    if (auto scene = PlayerScene::Take(*this, PlayerScene::GetOut, monster))
        scene->Ask([&](auto& timelines, auto& answer) { timelines.GetGetoutTimeline(*monster, answer); });
}

bool Player::PlayStoryTimeline(const std::string& key, std::function<void()> callback) {
    auto scene = PlayerScene::Take(*this, PlayerScene::Story);
    if (!scene) return false;
    scene->key = key;
    scene->whenOver = std::move(callback);
    BeginStory(scene);
    return true;
}

Method Player::BeginStory(Pin<PlayerScene> scene) {
    while (waitTimelinePlay) co_await Async::WaitForEndOfFrame(this);
    auto timelines = BattleController::GetCtrl<TimelineCtrl>();
    auto timeline = timelines ? timelines->GetStoryTimeline(scene->key) : Ref<TimelineController>();
    if (!timeline) Log::Info("there is no story ", scene->key);
    scene->Play(timeline);
}

void Player::RemoveSeal(const Ref<Transform>& animPoint, const Ref<SceneObject>& prop) {
    auto scene = PlayerScene::Take(*this, PlayerScene::RemoveSeal);
    if (!scene) return;
    scene->place = animPoint;
    scene->prop = prop;
    scene->Ask([](auto& timelines, auto& answer) { timelines.GetRemoveSealTimeline(answer); });
}

void Player::DengLongInteraction(const Ref<SceneObject>& prop, std::function<void()> callback) {
    auto scene = PlayerScene::Take(*this, PlayerScene::DengLong);
    if (!scene) return;
    scene->place = prop->transform();
    scene->prop = prop;
    scene->whenOver = std::move(callback);
    scene->Ask([](auto& timelines, auto& answer) { timelines.GetDengLongTimeline(answer); });
}

void Player::Rowing(const Ref<SceneObject>& prop) {
    auto scene = PlayerScene::Take(*this, PlayerScene::Rowing);
    if (!scene) return;
    scene->prop = prop;
    scene->instead = [] { Log::Error("没有找到对应的划船动画"); };
    BeginStory(scene);
}

void Player::RunLogical(RunLogicalName logical, const std::vector<std::string>& args) {
    if (args.empty()) return;
    if (logical == RunLogicalName::Flash) FlashPlayer(ExtendUtil::ToInt(args[0]));
    if (logical == RunLogicalName::PlayerAudio) EventCenter::Dispatch(Events::ComeNewScene, args[0]);
    if (logical == RunLogicalName::TimeLine) PlayStoryTimeline(args[0]);
}
