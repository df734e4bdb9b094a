#pragma once

#include <optional>

#include "engine/object/Transform.h"
#include "framework/core/run/Hook.h"
#include "game/flow/BattleTypes.h"

// What the player's body asks of rooms that stand above this one, and that no interface offers.
struct AbovePlayer {
    // The place before the lantern that was lit last, when its scenes are there; absent when none is lit.
    static inline Hook<void(std::function<void(const Ref<Transform>&)> answer)> lastLantern{
        "lastLantern", [](auto answer) { answer({}); }};
    // Whether the lantern of this place is the old woman's, who has a story to tell there.
    static inline Hook<bool(const Transform&)> isPoPoLantern{"isPoPoLantern"};
    // Where the story wants him next, or what he gets there by. Absent while it wants nothing.
    static inline Hook<std::optional<Vector3>()> wayOn{"wayOn"};
};
