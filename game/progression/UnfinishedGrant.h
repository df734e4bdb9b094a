#pragma once

#include <map>

#include "game/progression/PropEntity.h"
#include "game/progression/RewardBag.h"

// Currencies are kept at once, items and counters a moment later. Should the game end in between, the next
// start adds what is missing.
class UnfinishedGrant {
public:
    // After the grant, in the same change of the database.
    static void Note(const RewardBag& bag);
    static void Note(const std::vector<Ref<PropEntity>>& items,
                     const std::map<std::string, int>& counters = {});
    static void Finish();  // when the bag is there
};
