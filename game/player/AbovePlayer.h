#pragma once

#include <functional>

#include "engine/object/Transform.h"
#include "game/flow/BattleTypes.h"

// What the player's body asks of rooms that stand above this one. Each hands its part in at the start of the
// game; until then there are no monsters and no lanterns.
struct AbovePlayer {
    // Feet at this place are heard this far.
    static inline std::function<void(const Vector3& at, float range)> hearSteps = [](auto...) {};
    // Whether any monster fights.
    static inline std::function<bool()> isFight = [] { return false; };
    // The place before the lantern that was lit last; absent when none is.
    static inline std::function<void(std::function<void(const Ref<Transform>&)> answer)> lastLantern =
        [](auto answer) { answer({}); };
};
