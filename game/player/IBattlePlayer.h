#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Callback.h"
#include "framework/core/values/Flags.h"
#include "game/flow/BattleTypes.h"

enum class EInputType { None, KeyBoard, UI };

// What the player is in the middle of. Flags: several may hold at once.
LAMPLIT_DEFINE_FLAGS(PlayerStation, Crouch, WaitingAttack, Ass, Excute, WeaponChanging, Death, Story, Weak,
                     Running, Hurt, Dodge, MeleeAttack, DragMove, UsePill, GodState)

// The player as the battle screen drives and shows it.
class IBattlePlayer {
public:
    static inline Ref<IBattlePlayer> current;  // absent outside levels

    struct Condition {
        float hp = 0, maxHp = 1, strength = 0, maxStrength = 1, energy = 0, maxEnergy = 0;
        int pillCount = 0;
        bool canStand = true, isSquat = false, isRun = false, notRun = false;
        enum Hand { Empty, Sword, Talisman } hand = Empty;
        std::string weaponIcon;              // key of its picture
        float baseHp = 0, baseStrength = 0;  // the most that it would have without what adds to it
        bool isFighting = false, isWeak = false;
    };

    virtual ~IBattlePlayer() = default;
    virtual Condition condition() const = 0;
    bool isDead() const { return condition().hp <= 0; }
    virtual void Listen(Callback<PlayerStation> added, Callback<PlayerStation> removed) = 0;

    virtual void StartMove(EInputType) = 0;
    virtual void Movement(Vector2 direction, EInputType) = 0;  // each part from -1 to 1
    virtual void StopMove() = 0;
    virtual void StartRun() = 0;
    virtual void StopRun() = 0;
    virtual void StartRotate() = 0;
    virtual void Rotate(Vector2 pixels) = 0;
    virtual void StopRotate() = 0;
    virtual void AttackBtnDown() = 0;
    virtual void AttackBtnUp() = 0;
    virtual void StandOrSquat() = 0;
    virtual void Dodge() = 0;
    virtual void WeaponQuickChange() = 0;
    virtual void UsePill() = 0;
    virtual void ExitHideProp() = 0;
};
