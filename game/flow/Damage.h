#pragma once

#include "game/data/GameAttribute.h"
#include "game/flow/BattleTypes.h"

// "Knife" is none of the player's: by it die those whom a level lets die.
LAMPLIT_DEFINE_FLAGS(WeaponType, Empty, MeleeWeapon, Thrown, Knife)

// One hit on anything that can be hurt.
struct Damage {
    float damage = 0;
    float lagDamage = 0, ripDamage = 0;                   // towards paralysis, towards a broken guard
    float fireValue = 0, electicValue = 0, iceValue = 0;  // towards each state
    float fireTime = 0, iceTime = 0, electicTime = 0;     // seconds that it lasts then
    float fireDamage = 0;
    bool isCrit = false, isHead = false;
    bool isBurn = false;  // nobody struck: the fire goes on
    Vector3 dir;
    float force = 0;
    WeaponType weapon{};
    Vector3 hitPoint;

    Damage() = default;
    // What the attributes do beside the plain damage.
    explicit Damage(const GameAttribute& att)
        : lagDamage(att.paralysis),
          ripDamage(att.AttFlaw),
          fireValue(att.FireDebuff),
          electicValue(att.ThunderDebuff),
          iceValue(att.IceDebuff),
          fireTime(att.FireDebuffTime),
          iceTime(att.IceDebuffTime),
          electicTime(att.ThunderDebuffTime),
          fireDamage(att.FireAtt) {}
};
