#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/core/run/Hook.h"
#include "framework/core/values/Value.h"

// A gift code that the server accepted.
class CDKey {
public:
    // One line of the gift.
    struct Reward {
        int id = 0, count = 0;
    };
    std::vector<Reward> rewards;

    // Blanks don't count. Fails with "match fail" when it cannot be one, else with what the server said.
    static void TryGet(const std::string& inputKey, std::function<void(const CDKey&)> callback,
                       std::function<void(const std::string&)> failcallback);
    // Grants what can be granted, and tells which that was.
    std::vector<Reward> GetReward() const;

    // The room of items hands these in: grants one line (false when it cannot be granted), and makes of it
    // what the screen "RewardUI" shows.
    static inline Module::Hook<bool(const Reward&)> grant{"grant"};
    static inline Module::Hook<Module::Value(const Reward&)> getRewardContent{"getRewardContent"};
};
