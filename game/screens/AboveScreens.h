#pragma once

#include "framework/core/RedPoint.h"
#include "game/flow/Mission.h"

// What the menu asks of rooms that don't stand yet. Until then its buttons are out of use and its lists
// empty.
struct AboveScreens {
    using Dots = std::function<std::vector<Ref<IRedPoint>>()>;
    static inline Dots achievements = [] { return std::vector<Ref<IRedPoint>>(); };
    static inline Dots dailyTasks = achievements, collections = achievements;

    static inline std::function<void()> queryPurchases = [] {};  // brings back what was paid for
    // Takes the player through a level's offer. Without a store it is free.
    static inline std::function<void(const Ref<Mission>&, std::function<void(bool got)>)> unlockLevel =
        [](const Ref<Mission>& mission, auto answer) { answer(mission->GetReward(1, RewardFlag::None) > 0); };
};
