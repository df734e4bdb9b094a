#pragma once

#include "framework/core/run/Hook.h"

namespace Module {

// What saving asks of the screens above it.
struct AboveData {
    // The disk doesn't take what the player has reached.
    static inline Hook<void()> tellNotSaved{"tellNotSaved"};
};

}  // namespace Module
