#pragma once

#include "framework/core/run/Hook.h"

// What items need of rooms that stand above this one.
struct AboveProgression {
    static inline Module::Hook<bool()> isPlayerHurt{"isPlayerHurt"};
    static inline Module::Hook<void(float health)> useMorphine{"useMorphine"};  // heals the player
    // False without a player in a level.
    static inline Module::Hook<bool(int more)> addMaxHp{"addMaxHp"}, addMaxStrength{"addMaxStrength"};
    // While the player has these blessings, souls and herbs that lie in the level count twice.
    static inline Module::Hook<bool()> isDoubleGetBySoul{"isDoubleGetBySoul"};
    static inline Module::Hook<bool()> isDoubleGetByHerbs{"isDoubleGetByHerbs"};
};
