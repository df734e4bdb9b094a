#pragma once

#include <functional>

// What items need of rooms that stand above this one. Each hands its part in at the start of the game.
struct AboveProgression {
    static inline std::function<bool()> isPlayerHurt = [] { return false; };
    static inline std::function<void(float health)> useMorphine = [](float) {};  // heals the player
    // False without a player in a level.
    static inline std::function<bool(int more)> addMaxHp = [](int) { return false; },
                                                addMaxStrength = addMaxHp;
    // While the player has these blessings, souls and herbs that lie in the level count twice.
    static inline std::function<bool()> isDoubleGetBySoul = [] { return false; };
    static inline std::function<bool()> isDoubleGetByHerbs = [] { return false; };
};
