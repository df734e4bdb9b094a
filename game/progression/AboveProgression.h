#pragma once

#include <functional>

// What items need of rooms that stand above this one. Each hands its part in at the start of the game.
struct AboveProgression {
    static inline std::function<bool()> isPlayerHurt = [] { return false; };
    static inline std::function<void(float health)> useMorphine = [](float) {};  // heals the player
    static inline std::function<void()> openStore;                               // absent: there is no store
    // While the player has these blessings, souls and herbs that lie in the level count twice.
    static inline std::function<bool()> isDoubleGetBySoul = [] { return false; };
    static inline std::function<bool()> isDoubleGetByHerbs = [] { return false; };
};
