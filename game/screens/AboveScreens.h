#pragma once

#include "framework/core/RedPoint.h"
#include "game/flow/Mission.h"

// What menu and battle screen ask of rooms that don't stand yet. Until then nothing is new there.
struct AboveScreens {
    using Dots = std::function<std::vector<Ref<IRedPoint>>()>;
    static inline Dots collections = [] { return std::vector<Ref<IRedPoint>>(); };
};
