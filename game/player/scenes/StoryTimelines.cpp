#include "game/player/scenes/StoryTimelines.h"

#include "framework/core/space/MaskLayer.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/kit/AudioManager.h"
#include "game/flow/BattleController.h"
#include "game/flow/SceneCtrl.h"
#include "game/player/Player.h"
#include "game/player/input/InputSystem.h"
#include "game/player/scenes/DeathTimelines.h"
#include "game/player/scenes/TimelineCtrl.h"
#include "game/player/weapons/WeaponManager.h"

void StoryTimeline::Prepare() {
    BindPlayer();
    if (!player) return;
    leadsAway = bool(endPoint);
    auto& place = endPoint ? *endPoint : player->transform();
    end = place.position(), endTurn = place.rotation();
}

void StoryTimeline::Leave() {
    if (!player) return;
    auto monsters = BattleController::GetCtrl<IMonsterCtrl>();
    if (leadsAway && monsters) monsters->ClearStage();
    player->transform().position(end);
    player->transform().localEulerAngles({0, endTurn.EulerAngles().y, 0});
    player->cameraRoot->localEulerAngles({});
}

void WayTimeline::Flash() {
    if (endPoint || !ToFlashPoint(flashIndex)) StoryTimeline::Leave();
}

void RowingTimeline::Prepare() {
    StoryTimeline::Prepare();
    if (river) river->rotation(Quaternion());
    if (player) Bind("FllowTrack", player->transform().sceneObject());
}

void OpenDoorTimeline::Prepare() {
    StoryTimeline::Prepare();
    if (!player || points.empty()) return;
    auto distance = [&](const Ref<Transform>& point) {
        return (point->position() - player->transform().position()).Length();
    };
    auto& nearer = points.size() > 1 && distance(points[0]) > distance(points[1]) ? points[1] : points[0];
    player->Place(*nearer);
    if (auto& fork = player->timelineModel->yuCha) fork->SetActive(true);
}

void FirstMonsterTimeline::OnCreated() {
    StoryTimeline::OnCreated();
    auto timelines = BattleController::GetCtrl<TimelineCtrl>();
    if (timelines && LocalFileMgr::GetInt(key))  // the level doesn't play it again
        timelines->RemoveStoryTimeline(key, Ref<TimelineController>(this));
    if (dodgeBtn) dodgeBtn->AddListener({this, &FirstMonsterTimeline::Go});
    if (attackBtn)
        attackBtn->AddDragPrepare([self = Ref<FirstMonsterTimeline>(this)](Vector2) { self->Go(); });
    InputSystem::RegisterKeyDown(InputKeys::DodgeBtn, {this, &FirstMonsterTimeline::Go});
    InputSystem::RegisterKeyDown(InputKeys::AttackBtn, {this, &FirstMonsterTimeline::Strike});
}

void FirstMonsterTimeline::OnStart() {
    if (isPlaying()) return;
    if (LocalFileMgr::GetInt(key)) return sceneObject().SetActive(false);
    playable->Play();  // it hangs as in the first picture until one comes near
    Pause();
}

void FirstMonsterTimeline::Prepare() {
    StoryTimeline::Prepare();
    auto sword = player ? player->timelineModel->weaponModel : Ref<SceneObject>();
    if (sword) sword->SetActive(true);
}

void FirstMonsterTimeline::Go() {
    if (isPlaying()) Continue();
}

// No blow is a dodge: he would learn that here.
void FirstMonsterTimeline::Strike() {
    if (!dodgeBtn || !dodgeBtn->sceneObject().activeInHierarchy()) Go();
}

void FirstMonsterTimeline::OnTriggerEnter(Collider& other) {
    if (isTrigge || other.sceneObject().layer != MaskLayer::Playerlayer || !Player::player) return;
    isTrigge = Player::player->PlayStoryTimeline(key);
}

void FirstMonsterTimeline::Leave() {
    constexpr int sword = 23001;
    StoryTimeline::Leave();
    LocalFileMgr::SetInt(key, 1);
    auto reward = WeaponManager::Find(sword);
    if (reward && !reward->isGet()) reward->GetReward(1, RewardFlag::NoAudio | RewardFlag::NoRecord);
}

void EnterBattleTimeline::Prepare() {
    player = Player::player;
    if (!player) return;
    player->AddStation(PlayerStation::Story);
    takesPlayer = !std::exchange(player->inTimeline, true);  // nobody strikes him meanwhile
    player->sceneObject().SetActive(false);
    AudioManager::UseListener(true);
}

void EnterBattleTimeline::Leave() {
    if (!player) return;
    AudioManager::UseListener(false);
    player->sceneObject().SetActive(true);
    if (playerPoint) {
        player->Place(*playerPoint);
    } else if (enemy) {  // he stands where he stood, and sees who has come
        Vector3 at = enemy->transform().position();
        player->transform().LookAt({at.x, player->transform().position().y, at.z});
        player->cameraRoot->localEulerAngles({});
    }
    if (std::exchange(takesPlayer, false)) player->inTimeline = false;
    player->RemoveStation(PlayerStation::Story);
}

void ReviveTimleine::OnCreated() {
    TimelineController::OnCreated();
    if (auto timelines = BattleController::GetCtrl<TimelineCtrl>())
        timelines->AddReviveTimeline(Ref<TimelineController>(this));
}

void ReviveTimleine::OnDestroyed() {
    TimelineController::OnDestroyed();
    if (auto timelines = BattleController::GetCtrl<TimelineCtrl>())
        timelines->RemoveReviveTimeline(Ref<TimelineController>(this));
}

void ReviveTimleine::Prepare() {
    auto seen = size_t(std::max(LocalFileMgr::GetInt(saveKey), 0));
    if (!timelineAssets.empty())
        playable->timeline = timelineAssets[std::min(seen, timelineAssets.size() - 1)];
    LocalFileMgr::SetInt(saveKey, 1);
    BindPlayer();
}

namespace MTimeline {

void FllowTrackBehaviour::Process(Director&, Object* bound, float) {
    auto* object = dynamic_cast<SceneObject*>(bound);
    if (!target || !object) return;
    object->transform().position(target->position());
    if (rotate) object->transform().rotation(target->rotation());
}

void MoveFBehaviour::Process(Director&, Object* bound, float) {
    auto* player = dynamic_cast<Player*>(bound);
    auto scenes = BattleController::GetCtrl<SceneCtrl>();
    if (!player || (scenes && scenes->isLoad)) return;
    player->characterController->enabled(true);  // the scene lets the body walk
    player->characterController->SimpleMove(player->transform().forward() * player->playerBaseAtt.moveSpeed);
}

}  // namespace MTimeline

void AddStoryTimelines() {
    Classes::Add<StoryTimeline, TeachStandUp, RowingTimeline, OpenDoorTimeline, FirstMonsterTimeline,
                 EnterBattleTimeline, ReviveTimleine, KanXueTimeline, WakeUpTimeline, EndTimeline,
                 MonsterDeathTimeline, LiuShiDieTimeline, YuRenDeathTimeline, LiuSonDeathTimeline,
                 MTimeline::FllowTrackBehaviour, MTimeline::MoveFBehaviour>();
}
