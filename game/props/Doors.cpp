#include "game/props/Doors.h"

#include "framework/core/Async.h"
#include "framework/core/ExtendObjects.h"
#include "framework/core/MaskLayer.h"
#include "framework/kit/AudioManager.h"
#include "game/player/Player.h"
#include "game/props/Pieces.h"

bool DoorLocked::canInteractive() const {
    if (haveChain || IsAnimating) return false;
    if (needKey && !ContainStation(PropsStation::Locked) && !unlockedCanInteractive) return false;
    return isActive();
}

InterActiveStyle DoorLocked::interactiveStyle() const {
    using enum InterActiveStyle;
    bool isLocked = ContainStation(PropsStation::Locked);
    if (singleDirectionOpen)
        return (isLocked || ContainStation(PropsStation::Off)) && !PlayerIsInFront() ? Watch : Handle;
    if (forceLock) return Lockdead;
    return isLocked && !needKey ? Lockdead : Handle;
}

bool DoorLocked::CanInteractiveDeep(bool fromMonster) {
    if (IsRefused()) return false;
    return !ContainStation(PropsStation::Locked) || (needKey && !fromMonster);
}

void DoorLocked::OnInteractive() {
    if (needKey && ContainStation(PropsStation::Locked)) {
        PlaySound("Door_locked", AudioFlag::InPause);  // the question that follows holds the world
        return AskBag();
    }
    if (!needKey || unlockedCanInteractive)
        RunLogicalOnSelf(ContainStation(PropsStation::Off) ? RunLogicalName::On : RunLogicalName::Off);
}

void DoorLocked::Free() {
    RemoveStation(PropsStation::Off);
    RemoveStation(PropsStation::Locked);
    Open(true);
    SetObstacle(false);
}

bool DoorLocked::OnForceLock(RunLogicalName logical) {
    if (logical == RunLogicalName::ForceLock) forceLock = true;
    if (logical != RunLogicalName::RemoveForceLock) return false;
    forceLock = false;
    Free();
    return true;
}

void DoorLocked::OnInitLogical(const LevelAction& action) {
    OnForceLock(action.logical);
    if (action.logical == RunLogicalName::RemoveLock) Open(false);
    Door::OnInitLogical(action);
    if (action.logical == RunLogicalName::RemoveLock || action.logical == RunLogicalName::RemoveForceLock)
        SetObstacle(false);
}

void DoorLocked::OnRunPerformance(const LevelAction& action) {
    if (!OnForceLock(action.logical) && action.logical == RunLogicalName::RemoveLock) {
        Free();
        haveChain = false;
    }
    Door::OnRunPerformance(action);
}

void DoorRotate::Open(bool withAnimator) {
    Door::Open(withAnimator);
    creator->_isGet = true;
    TurnLeaf(animDoorGo, OpenAngle, withAnimator ? openDoorTime : 0);
}
void DoorRotate::Close(bool withAnimator) {
    Door::Close(withAnimator);
    TurnLeaf(animDoorGo, 0, withAnimator ? closeDoorTime : 0);
}

Vector3 DoorTranslation::TargetOf(const Ref<SceneObject>& leaf, bool open) const {
    Vector3 to = leaf->transform().localPosition();
    (dir == MoveDirection::X ? to.x : dir == MoveDirection::Y ? to.y : to.z) = open ? moveDistance : 0;
    return to;
}
void DoorTranslation::Open(bool withAnimator) {
    Door::Open(withAnimator);
    creator->_isGet = true;
    if (animDoorGo) SlideLeaf(animDoorGo, GetMoveDir(true), withAnimator ? openDoorTime : 0);
}
void DoorTranslation::Close(bool withAnimator) {
    Door::Close(withAnimator);
    if (animDoorGo) SlideLeaf(animDoorGo, GetMoveDir(false), withAnimator ? closeDoorTime : 0);
}

void DoorUnlockDoubleProp::Open(bool withAnimator) {
    Door::Open(withAnimator);
    creator->_isGet = true;
    float seconds = withAnimator ? openDoorTime : 0;
    TurnLeaf(rightDoor, OpenAngle, seconds);
    TurnLeaf(leftDoor, -OpenAngle, seconds);
}
void DoorUnlockDoubleProp::Close(bool withAnimator) {
    Door::Close(withAnimator);
    for (auto& leaf : {rightDoor, leftDoor}) TurnLeaf(leaf, 0, withAnimator ? closeDoorTime : 0);
}

void DoorUnlockDoubleTranslationProp::Slide(bool open, float seconds) {
    Vector3 to = TargetOf(leftDoor, open);
    SlideLeaf(leftDoor, to, seconds);
    SlideLeaf(rightDoor, to * -1, seconds);
}
void DoorUnlockDoubleTranslationProp::Open(bool withAnimator) {
    DoorTranslation::Open(withAnimator);
    Slide(true, withAnimator ? openDoorTime : 0);
}
void DoorUnlockDoubleTranslationProp::Close(bool withAnimator) {
    DoorTranslation::Close(withAnimator);
    Slide(false, withAnimator ? closeDoorTime : 0);
}

Damage& DoorPoJiuProp::OnHurt(const Ref<ITarget>&, Damage& damage) {
    if (damage.damage > 0 && isInit) RunLogicalOnSelf(RunLogicalName::On);
    return damage;
}

void DoorPoJiuProp::Open(bool withAnimator) {
    Door::Open(withAnimator);
    creator->_isGet = true;
    if (auto own = sceneObject().GetComponent<Collider>()) own->enabled(false);
    if (withAnimator) {
        Burst();
    } else {
        for (auto& piece : slice) piece->SetActive(false);
    }
}

Method DoorPoJiuProp::Burst() {
    // From where the player stands, or at least from that side.
    Vector3 from = transform().position();
    if (Player::player) {
        Vector3 toPlayer = Player::player->transform().position() - from;
        from += toPlayer.Length() > 2 ? toPlayer.Normalized() * 2 : toPlayer;
    }
    std::vector<Ref<RigidBody>> added;
    for (auto& piece : slice) {
        added.push_back(ExtendUtil::AddOrGetComponent<RigidBody>(*piece));
        Pieces::Push(added.back(), from, force, radius);
    }
    AudioManager::Play("Wood_broken", transform().position());
    co_await Async::WaitforSeconds(5, this);
    for (auto& body : added)
        if (body) World::Destroy(*body);
}
