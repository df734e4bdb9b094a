#pragma once

#include <map>

#include "game/progression/RewardContent.h"

// What five-digit reward ids stand for: their second and third digit name the table.
class Commercialize {
public:
    // Rooms above add theirs: Commercialize::tables[23] = …
    static std::map<int, std::function<Pin<IRewardObject>(int id)>> tables;

    static Pin<IRewardObject> GetReward(int id);  // none when there is no such thing
    static Pin<RewardContent> GetRewardContent(int id, float count) {
        return New<RewardContent>(GetReward(id), count);
    }
};
