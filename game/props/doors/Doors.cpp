/*
 * Gives doors their locks and their ways of moving. DoorLocked decides who may use the door and
 * turns a use into a question to the bag or into On and Off; the actions that take a lock away
 * open the door here, before Door handles the rest. The concrete doors supply MoveLeaves, which
 * turns, slides or shatters what closes the way, and treats zero seconds as the state to begin
 * with.
 */
#include "game/props/doors/Doors.h"

#include "framework/core/objects/ExtendObjects.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "game/player/Player.h"
#include "game/progression/BagManager.h"
#include "game/props/things/Pieces.h"

bool DoorLocked::canInteractive() const {
    if (haveChain || IsAnimating) return false;
    // A door with a key is finished with once it is unlocked, unless it may still be moved by
    // hand.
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

static bool HasKey(const DoorLocked& door) {
    return bool(BagManager::Match(door.sceneObject().GetComponent<DoorLocked>()));
}

// Where its key is, nobody wants to know who carries it.
std::string DoorLocked::tips() const {
    return needKey && ContainStation(PropsStation::Locked) && HasKey(*this) ? TextOf("3266") : Door::tips();
}

bool DoorLocked::CanInteractiveDeep(bool fromMonster) {
    if (IsRefused()) return false;
    // A locked door still accepts the player if it takes a key, since using it opens the bag.
    // Monsters are turned away.
    return !ContainStation(PropsStation::Locked) || (needKey && !fromMonster);
}

void DoorLocked::OnInteractive() {
    if (needKey && ContainStation(PropsStation::Locked)) {
        if (!HasKey(*this)) PlaySound("Door_locked", AudioFlag::InPause);  // the bag holds the world
        return AskBag();
    }
    if (!needKey || unlockedCanInteractive)
        RunLogicalOnSelf(ContainStation(PropsStation::Off) ? RunLogicalName::On : RunLogicalName::Off);
}

void DoorLocked::Free() {
    // The stations go before the door opens, so whoever is told of the opening finds it unlocked.
    RemoveStation(PropsStation::Off);
    RemoveStation(PropsStation::Locked);
    Open(true);
    SetObstacle(false);
}

bool DoorLocked::OnForceLock(RunLogicalName logical) {
    if (logical == RunLogicalName::ForceLock) forceLock = true;
    // True means that the forced lock was taken away and the door has been opened already; setting
    // the forced lock gives false, and Door then closes it.
    if (logical != RunLogicalName::RemoveForceLock) return false;
    forceLock = false;
    Free();
    return true;
}

void DoorLocked::OnInitLogical(const LevelAction& action) {
    OnForceLock(action.logical);
    if (action.logical == RunLogicalName::RemoveLock) Open(false);
    Door::OnInitLogical(action);
    // Door has just set the obstacle, and for a door that is a wall anything but On leaves it
    // blocking. It is therefore cleared afterwards.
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

void DoorRotate::MoveLeaves(bool open, float seconds) {
    TurnLeaf(animDoorGo, open ? OpenAngle : 0, seconds);
}

Vector3 DoorTranslation::TargetOf(const Ref<SceneObject>& leaf, bool open) const {
    // Only the chosen axis changes, to moveDistance or back to 0. With X and a distance of 1, a
    // leaf at (0.2, 0, 3) opens to (1, 0, 3) and closes to (0, 0, 3).
    Vector3 to = leaf->transform().localPosition();
    (dir == MoveDirection::X ? to.x : dir == MoveDirection::Y ? to.y : to.z) = open ? moveDistance : 0;
    return to;
}
void DoorTranslation::MoveLeaves(bool open, float seconds) {
    if (animDoorGo) SlideLeaf(animDoorGo, GetMoveDir(open), seconds);
}

void DoorUnlockDoubleProp::MoveLeaves(bool open, float seconds) {
    TurnLeaf(rightDoor, open ? OpenAngle : 0, seconds);
    TurnLeaf(leftDoor, open ? -OpenAngle : 0, seconds);
}

void DoorUnlockDoubleTranslationProp::MoveLeaves(bool open, float seconds) {
    DoorTranslation::MoveLeaves(open, seconds);
    Vector3 to = TargetOf(leftDoor, open);
    SlideLeaf(leftDoor, to, seconds);
    // The right leaf gets the left one's target negated: (1, 0, 0) becomes (-1, 0, 0).
    SlideLeaf(rightDoor, to * -1, seconds);
}

Damage& DoorPoJiuProp::OnHurt(const Ref<ITarget>&, Damage& damage) {
    // Any blow above zero is enough, once the door is set up. The damage goes back unchanged.
    if (damage.damage > 0 && isInit) RunLogicalOnSelf(RunLogicalName::On);
    return damage;
}

void DoorPoJiuProp::MoveLeaves(bool open, float seconds) {
    // Broken stays broken: closing moves nothing.
    if (!open) return;
    if (auto own = sceneObject().GetComponent<Collider>()) own->enabled(false);
    if (seconds > 0) {
        Burst();
    } else {
        // A door that begins open was broken earlier, so its pieces are hidden without a burst.
        for (auto& piece : slice) piece->SetActive(false);
    }
}

Method DoorPoJiuProp::Burst() {
    // From where the player stands, or at least from that side.
    Vector3 from = transform().position();
    if (Player::player) {
        Vector3 toPlayer = Player::player->transform().position() - from;
        // The push starts at most 2 from the door: a player 5 away gives a point 2 away in his
        // direction, one 1.5 away gives his own position.
        from += toPlayer.Length() > 2 ? toPlayer.Normalized() * 2 : toPlayer;
    }
    std::vector<Ref<RigidBody>> added;
    for (auto& piece : slice) {
        added.push_back(ExtendUtil::AddOrGetComponent<RigidBody>(*piece));
        Pieces::Push(added.back(), from, force, radius);
    }
    AudioManager::Play("Wood_broken", transform().position());
    co_await Async::WaitforSeconds(5, this);
    // After five seconds the pieces lose their bodies and no longer take part in the physics. A
    // body may have gone during the wait, hence the test.
    for (auto& body : added)
        if (body) World::Destroy(*body);
}
