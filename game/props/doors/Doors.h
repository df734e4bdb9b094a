#pragma once

#include "game/flow/IHurtObject.h"
#include "game/props/doors/Door.h"

// One that can be locked: from the other side, by the level, or so that a thing from the bag opens it.
class DoorLocked : public Door {
    LAMPLIT_OBJECT(DoorLocked, (Door), needKey, unlockedCanInteractive)

public:
    bool needKey = false;
    bool unlockedCanInteractive = false;  // opened by its key, it can still be opened and closed by hand

    bool canInteractive() const override;
    InterActiveStyle interactiveStyle() const override;
    std::string tips() const override;
    bool CanInteractiveDeep(bool fromMonster) override;
    void OnInteractive() override;
    void OnInitLogical(const LevelAction& action) override;
    void OnRunPerformance(const LevelAction& action) override;

private:
    bool OnForceLock(RunLogicalName logical);
    void Free();
};

// A leaf on hinges.
class DoorRotate : public DoorLocked {
    LAMPLIT_OBJECT(DoorRotate, (DoorLocked), OpenAngle)

public:
    float OpenAngle = 90;

protected:
    void MoveLeaves(bool open, float seconds) override;
};

LAMPLIT_DEFINE_ENUM(MoveDirection, X, Y, Z)

// A leaf that slides along one of its axes.
class DoorTranslation : public DoorLocked {
    LAMPLIT_OBJECT(DoorTranslation, (DoorLocked), moveDistance, dir)

public:
    float moveDistance = 1;
    MoveDirection dir = MoveDirection::X;
    virtual Vector3 GetMoveDir(bool open) const { return TargetOf(animDoorGo, open); }

protected:
    void MoveLeaves(bool open, float seconds) override;
    Vector3 TargetOf(const Ref<SceneObject>& leaf, bool open) const;
};

// Two leaves that swing apart.
class DoorUnlockDoubleProp : public DoorLocked {
    LAMPLIT_OBJECT(DoorUnlockDoubleProp, (DoorLocked), OpenAngle, leftDoor, rightDoor)

public:
    float OpenAngle = 90;
    Ref<SceneObject> leftDoor, rightDoor;
    bool canInteractive() const override { return !IsAnimating && DoorLocked::canInteractive(); }

protected:
    void MoveLeaves(bool open, float seconds) override;
};

// Two leaves that slide apart. Only others open it.
class DoorUnlockDoubleTranslationProp : public DoorTranslation {
    LAMPLIT_OBJECT(DoorUnlockDoubleTranslationProp, (DoorTranslation), leftDoor, rightDoor)

public:
    Ref<SceneObject> leftDoor, rightDoor;
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Watch; }
    bool canInteractive() const override { return !IsAnimating && DoorTranslation::canInteractive(); }

protected:
    void MoveLeaves(bool open, float seconds) override;
};

// Slabs of stone: one looks at them until they are free.
template <class Base>
class StoneDoor : public Base {
public:
    StoneDoor() { this->doorOpenAudio = this->doorCloseAudio = "stoneDoor_move"; }
    InterActiveStyle interactiveStyle() const override {
        return this->ContainStation(PropsStation::Locked) ? InterActiveStyle::Watch
                                                          : InterActiveStyle::Handle;
    }
};
class DoorFengBiProp : public StoneDoor<DoorTranslation> {
    LAMPLIT_OBJECT(DoorFengBiProp, (DoorTranslation))
};
class DoorYuRenShiProp : public StoneDoor<DoorUnlockDoubleTranslationProp> {
    LAMPLIT_OBJECT(DoorYuRenShiProp, (DoorUnlockDoubleTranslationProp))
};

class DoorCunMinProp : public DoorRotate {
    LAMPLIT_OBJECT(DoorCunMinProp, (DoorRotate))
};
class DoorCunZhangProp : public DoorUnlockDoubleProp {
    LAMPLIT_OBJECT(DoorCunZhangProp, (DoorUnlockDoubleProp))
};

// So old that the first blow breaks it.
class DoorPoJiuProp : public Door, public IHurtObject {
    LAMPLIT_OBJECT(DoorPoJiuProp, (Door), slice, force, radius)

public:
    DoorPoJiuProp() { doorOpenAudio = doorCloseAudio = ""; }  // it bursts
    std::vector<Ref<SceneObject>> slice;                      // its pieces
    float force = 300, radius = 10;                           // of the burst, from where the player stands

    bool canInteractive() const override {
        return Door::canInteractive() && ContainStation(PropsStation::Off);
    }
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Watch; }
    std::string interactiveTips() const override { return TextOf("3150"); }

    Transform& transform() const override { return Component::transform(); }
    Hurtmaterial hurtMaterial() const override { return Hurtmaterial::Wood; }
    Damage& OnHurt(const Ref<ITarget>& source, Damage& damage) override;

protected:
    void MoveLeaves(bool open, float seconds) override;
    bool isWallWhenClosed() const override { return true; }

private:
    Method Burst();
};
