#pragma once

#include "framework/core/RedPoint.h"
#include "game/flow/Mission.h"

// What the menu asks of rooms that don't stand yet. Until then its buttons are out of use and its lists
// empty.
struct AboveScreens {
    using Dots = std::function<std::vector<Ref<IRedPoint>>()>;
    static inline Dots achievements = [] { return std::vector<Ref<IRedPoint>>(); };
    static inline Dots dailyTasks = achievements, collections = achievements;
};
