#pragma once

#include "game/player/weapons/WeaponManager.h"

// What the forge does to a weapon, and what that costs.
struct Forge {
    static constexpr int resetOffer = 30602;  // the advertisement that gives all souls back

    static const WeaponPart* Next(const WeaponEntity& weapon);  // none when it is fully forged
    static bool Upgrade(const Ref<WeaponEntity>& weapon);       // false when it was not paid
    static int Refund(const WeaponEntity& weapon);
    // For an advertisement. Level and souls change together.
    static void Reset(const Ref<WeaponEntity>& weapon, std::function<void()> done);
};
