#pragma once

#include "framework/core/RedPoint.h"
#include "game/flow/Mission.h"

// What menu and battle screen ask of rooms that don't stand yet. Until then their buttons are out of use and
// their lists empty.
struct AboveScreens {
    using Dots = std::function<std::vector<Ref<IRedPoint>>()>;
    static inline Dots achievements = [] { return std::vector<Ref<IRedPoint>>(); };
    static inline Dots dailyTasks = achievements, collections = achievements;

    struct Pill {
        int kind;    // from 1 on
        float time;  // seconds that it still works
    };
    static inline std::function<std::vector<Pill>()> pills = [] { return std::vector<Pill>(); };  // at work
    static inline std::function<void()> endPills = [] {};
};
