/*
 * Carries out what a door is told, either at once when the level is set up or with movement and
 * sound during play. Actions arrive in OnInitLogical or OnRunPerformance, which call Open or
 * Close; these stop the earlier movement, tell the sound rooms and leave the leaves to MoveLeaves
 * of the concrete door. Leaf movement, stations and the navigation obstacle are separate, so each
 * action has to bring all three into agreement. The counter of turns lets a waiting coroutine see
 * that a newer movement has replaced its own.
 */
#include "game/props/doors/Door.h"

#include "engine/object/Layers.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/Language.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"
#include "game/player/PlayerCtrl.h"
#include "game/props/LookPoint.h"

// Doors that open while a level is still starting are silent.
static bool IsHeard() {
    auto& level = BattleController::ctrlProcedure();
    // No level means silence, and Black mode means sound. Otherwise the player's screen must be
    // open; without a PlayerCtrl it counts as open.
    if (!level || level->mode() == GameMode::Black) return bool(level);
    auto player = BattleController::GetCtrl<PlayerCtrl>();
    return !player || player->isScreenOpen();
}

void Door::PlaySound(const std::string& name, AudioFlag flag) const {
    // The sound comes from the first look point, so a door without look points makes none.
    if (!name.empty() && !lookPoints.empty() && IsHeard())
        AudioManager::Play(name, lookPoints.front()->transform(), flag);
}

Method Door::SoundOpening() {
    if (opensIn > 0) co_await Async::WaitforSeconds(opensIn, this);
    PlaySound(doorOpenAudio);
}

void Door::Open(bool withAnimator) {
    StopLeaves();
    EventCenter::Dispatch(Events::OnOpenCloseRoomPortal, creator->id, true);
    if (withAnimator) SoundOpening();
    creator->_isGet = true;
    MoveLeaves(true, withAnimator ? openDoorTime : 0);
}

void Door::Close(bool withAnimator) {
    StopLeaves();
    if (withAnimator) PlaySound(doorCloseAudio);
    EventCenter::Dispatch(Events::OnOpenCloseRoomPortal, creator->id, false);
    MoveLeaves(false, withAnimator ? closeDoorTime : 0);
}

void Door::SetObstacle(bool enable) {
    if (navObstacle) navObstacle->enabled(enable);
}

std::string Door::tips() const {
    if (forceLock) return "";
    if (singleDirectionOpen && interactiveStyle() == InterActiveStyle::Watch) return PropsBase::tips();
    if (singleDirectionOpen) return ContainStation(PropsStation::Off) ? TextOf("3157") : "";
    return ContainStation(PropsStation::Locked) ? PropsBase::tips() : "";
}

std::string Door::deed() const {
    if (interactiveStyle() != InterActiveStyle::Handle) return PropsBase::deed();
    return Language::GetContent(forceLock ? "3153" : ContainStation(PropsStation::Off) ? "3151" : "3152");
}

bool Door::CanInteractiveDeep(bool) {
    return !IsRefused();
}

bool Door::IsRefused() const {
    // Which style means refusal depends on the door: Watch for one that opens from a single side,
    // Lockdead for the others.
    return interactiveStyle() == (singleDirectionOpen ? InterActiveStyle::Watch : InterActiveStyle::Lockdead);
}

bool Door::PlayerIsInFront() const {
    if (!Player::player || lookPoints.empty()) return true;
    auto& point = lookPoints.front()->transform();
    // The side that the point faces gives a positive product: with the point at 0 facing +z, a
    // player at z = 2 is in front and one at z = -1 is not. Without a player or a look point he
    // counts as in front.
    return Vector3::Dot(Player::player->transform().position() - point.position(), point.forward()) > 0;
}

void Door::OnInitLogical(const LevelAction& action) {
    using enum RunLogicalName;
    PropsBase::OnInitLogical(action);
    if (action.logical == Off || action.logical == Lock || action.logical == ForceLock) Close(false);
    if (action.logical == On) Open(false);
    if (action.logical == ForceLock) Shut();
    // A door that is a wall when closed blocks unless it begins with On; others block only while
    // Locked. Shut has to run before this, as it sets that station for ForceLock.
    SetObstacle(isWallWhenClosed() ? action.logical != On : ContainStation(PropsStation::Locked));
    if (!ContainStation(PropsStation::Locked)) haveChain = false;
}

// What it was last told stands in its record, where this action comes only afterwards.
void Door::OnRunPerformance(const LevelAction& action) {
    using enum RunLogicalName;
    PropsBase::OnRunPerformance(action);
    // A second On or Off in a row moves nothing. The two locks are not compared, so they close the
    // door and set its stations each time.
    bool isRepeated = creator->propSave && creator->propSave->lastRunLogical == action.logical;
    if (action.logical == On && !isRepeated && !ContainStation(PropsStation::Locked)) {
        Open(true);
        if (isWallWhenClosed()) SetObstacle(false);
    }
    if (action.logical == Off && !isRepeated) {
        Close(true);
        if (isWallWhenClosed()) SetObstacle(true);
    }
    if (action.logical == Lock || action.logical == ForceLock) {
        Close(true);
        Shut();
        SetObstacle(true);
    }
}

void Door::Shut() {
    AddStation(PropsStation::Off);
    AddStation(PropsStation::Locked);
}

void Door::MatchSuccess() {
    PlaySound("Key_turn");
    // The delay is set around this one action: the opening it starts waits 0.4 seconds for the key
    // to turn, and later openings start without delay.
    opensIn = 0.4f;
    RunLogicalOnSelf(RunLogicalName::RemoveLock);
    opensIn = 0;
    creator->_isGet = true;
}

void Door::StopLeaves() {
    // Follow gives its tweens this door as their id, which is how they are found here. Raising the
    // counter also makes a Settle that still waits give up.
    Tweens::Kill(*this);
    IsAnimating = false;
    turns++;
}

void Door::TurnLeaf(const Ref<SceneObject>& leaf, float yaw, float seconds) {
    // The angle is absolute, with 0 as closed, so a movement broken off halfway still ends in the
    // right place.
    auto turn = Quaternion::Euler(0, yaw, 0);
    if (seconds <= 0)
        leaf->transform().localRotation(turn);
    else
        Follow(Tweens::RotateLocal(leaf->transform(), turn, seconds).With(*leaf));
    // The delay counts as part of the turn: 0.4 and 3 seconds keep the collider waiting for 3.4.
    if (auto solid = leaf->GetComponent<BoxCollider>()) Settle(solid, yaw != 0, opensIn + seconds);
}

// A turning leaf pushes nobody, and an open one stops the player only once he was out of its reach: it could
// lock him in between itself and a wall.
Method Door::Settle(Ref<BoxCollider> leaf, bool isOpen, float seconds) {
    // Remembered before the first wait. If the door turns again meanwhile, the numbers differ and
    // the collider is left to the newer call.
    int turn = turns;
    if (seconds > 0) {
        leaf->enabled(false);
        co_await Async::WaitforSeconds(seconds, this);
    }
    auto isNear = [&] {
        // Near means within the leaf's width plus 0.6: a leaf of 1 keeps its collider off until
        // the player is 1.6 away. Closing does not wait for him. The leaf is tested because it may
        // vanish during a wait.
        return isOpen && leaf && Player::player &&
               Vector3::Distance(Player::player->transform().position(), leaf->transform().position()) <
                   leaf->size.x + 0.6f;
    };
    while (turn == turns && isNear()) co_await Async::WaitforSeconds(0.2f, this);
    if (turn == turns && leaf) leaf->enabled(true);
}

void Door::SlideLeaf(const Ref<SceneObject>& leaf, const Vector3& to, float seconds) {
    if (seconds <= 0)
        leaf->transform().localPosition(to);
    else
        Follow(Tweens::MoveLocal(leaf->transform(), to, seconds).With(*leaf));
}

void Door::Follow(Tween& tween) {
    IsAnimating = true;
    tween.SetEase(curve).Delay(opensIn).Id(*this).OnComplete([self = Ref<Door>(this)] {
        if (self) self->IsAnimating = false;
    });
}
