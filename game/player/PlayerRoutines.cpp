// What takes the player's body over for a while.
#include "engine/time/Time.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/loading/Loading.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "game/data/DataMgr.h"
#include "game/data/PlayerTables.h"
#include "game/flow/BattleController.h"
#include "game/flow/SceneCtrl.h"
#include "game/player/Player.h"

using ShowModel = PlayerTimelineModel::ShowModel;

// Several keepers may hold the body at once; the controller stays off until the last of them gives
// it back.
void Player::TakeBody(Keeper who) {
    bodyKeepers = bodyKeepers | who;
    characterController->enabled(false);
}

void Player::GiveBody(Keeper who) {
    // The old value equals who only if this keeper was the sole one. If another still holds the
    // body, or this one never did, the controller is left alone.
    if (std::exchange(bodyKeepers, bodyKeepers & ~who) != who) return;
    characterController->enabled(true);
    characterController->Move({});
}

void Player::TakeHands(Keeper who, ShowModel with, const char* animation) {
    handKeepers = handKeepers | who;
    // The weapon goes away before the model appears, so only one pair of hands is seen, and the
    // camera then follows the model's own point.
    if (currentWeapon) currentWeapon->TakeBack();
    timelineModel->Wear(*weaponManager);
    timelineModel->Show(with);
    cameraFllowTrans = timelineModel->camerTrans;
    if (animation) timelineModel->_anim->CrossFadeInSeconds(animation, 0.1f);
}

void Player::GiveHands(Keeper who) {
    // As with the body, the weapon returns only when the last keeper lets go.
    if (std::exchange(handKeepers, handKeepers & ~who) == who) ShowHands();
}

void Player::ShowHands() {
    timelineModel->Hide();
    if (!currentWeapon) return;
    // A tap from before is forgotten, a finger that is still down isn't.
    if (Time::sinceStart() - attackButton.since > 0.4f) attackButton.asks = false;
    currentWeapon->TakeOut();
    cameraFllowTrans = currentWeapon->cameraPoint;
    auto row =
        DataMgr::Instance().GetSqlService<Project::Data::WeaponData>().WhereID(currentWeapon->weaponID);
    weaponIcon = row ? row->icon : "";
}

void Player::LevelView() {
    // Unscaled, so the view levels at the same pace in slow motion.
    Tweens::RotateLocal(*cameraRoot, Quaternion(), 0.2f).Unscaled();
}

void Player::PhysicsDodge(const Vector3& direction) {
    AudioManager::Play("Player_dodge", transform());
    if (!dodgeGodClock) dodgeGodClock = New<Clock>();
    dodgeGodClock->targetTime = dodgeGodTime + dodgeGodTimeAdd;
    dodgeGodClock->Restart();
    dodgeDir = direction;
    dodged = 0;
    AddStation(Station::Dodge);
    gait->Bend(1.2f);
    // The weapon gets the direction as seen from the player: a dodge to his left is left whichever
    // way he faces.
    if (currentWeapon) currentWeapon->StartDodge(transform().rotation().Inverse() * direction);
    AssetLoad::LoadSceneObject<PlayerDodgePart>(decoyPath, {}, [self = Ref<Player>(this)](auto& decoy) {
        // The decoy may load later, so both it and the player are checked again; it is put where
        // the player is by then.
        if (!decoy || !self) return;
        decoy->perfectTime = self->faqiCtrl->faqiPerfectDodge ? self->perfectDodgeTime : 0;
        decoy->transform().position(self->CenterPostion());
        // Runs as long as the clock that keeps blows off, bonus time included.
        decoy->StartClock(self, self->dodgeGodClock->targetTime);
    });
}

Method Player::TakePill() {
    if (ContainStation(Station::UsePill) || pillCount < 1 || !IsAlive() || inTimeline) co_return;
    AudioManager::Play("Player_medicine", transform(), AudioFlag::None, usingPill);
    TakeHands(Keeper::Pill, ShowModel::HuLu, "UsePill");
    AddStation(Station::UsePill);
    // The waits belong to usingPill, which lets BreakUsePill stop the routine at either of them.
    // Broken off during this one, it costs no pill and heals nothing; during the second, both are
    // already done.
    co_await Async::WaitforSeconds(1.6f, usingPill);
    // faqiHealRate takes a share away: 100 health, a pillRate of 0.5 and a faqiHealRate of 0.2
    // heal 40.
    ChangeHp(maxHp * argConfig->pillRate * (1 - faqiCtrl->faqiHealRate));
    pillCount--;
    co_await Async::WaitforSeconds(0.4f, usingPill);
    RemoveStation(Station::UsePill);
    GiveHands(Keeper::Pill);
}

void Player::BreakUsePill() {
    // No UsePill state means there is nothing to break off, so calling this at any time does no
    // harm.
    if (!RemoveStation(Station::UsePill)) return;
    GiveHands(Keeper::Pill);
    Async::StopAsync(usingPill);
    AudioManager::StopGroup(usingPill, true);
}

void Player::PutAt(const Transform& place) {
    transform().position(place.position());
    // Only the turn around the upright axis is taken over, so a tilted mark doesn't tilt the
    // player.
    transform().localEulerAngles({0, place.eulerAngles().y, 0});
    // Otherwise the old motion would carry on in the air, where Walk changes moveDir only slowly.
    moveDir = {};
}

void Player::Place(const Transform& place) {
    PutAt(place);
    cameraRoot->localEulerAngles({});
    // While someone keeps the body the controller is off, and it gets its empty move in GiveBody
    // instead.
    if (bodyKeepers == Keeper()) characterController->Move({});
}

Method Player::FlashPlayer(int index) {
    // Lives until the routine ends, so it spans both waits and the placing.
    LoadingScreen screen("PlayerFlash", "PlayerFlash");
    co_await Async::WaitforSecondsRealTime(1, this);
    // Asks for the SceneCtrl anew each time; a level without one doesn't wait.
    std::function<bool()> isThere = [] {
        auto scenes = BattleController::GetCtrl<SceneCtrl>();
        return !scenes || !scenes->isLoad;
    };
    co_await Async::WaitUntil(isThere, this);
    // Looked up after the waits, as the node may have changed while scenes loaded. Without a node
    // or a point the player stays where he is.
    auto node = BattleController::currNode();
    if (auto point = node ? node->GetPlayerFlashPoint(index) : Ref<Transform>()) Place(*point);
}
