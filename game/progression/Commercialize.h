#pragma once

#include <concepts>
#include <map>

#include "framework/core/waits/AsyncLoadProcess.h"
#include "game/progression/RewardBag.h"

// What five-digit reward ids stand for: their second and third digit name the table.
class Commercialize {
public:
    // Rooms above add theirs: Commercialize::tables[23] = …
    static std::map<int, std::function<Pin<IRewardObject>(int id)>> tables;

    static Pin<IRewardObject> GetReward(int id);  // none when there is no such thing
    static Pin<RewardContent> GetRewardContent(int id, float count) {
        return New<RewardContent>(GetReward(id), count);
    }

    // Bundles of AdsData and IapData, a new one at each call.
    static Pin<RewardBag> GetRewardBag(int id);
    template <std::derived_from<Project::Data::IapSqlData> Row>
    static Pin<RewardBag> GetRewardBag(const Row& row) {
        return New<RewardBag>(Iap::GetIap(row), row);
    }

    static void Init(Pin<AsyncLoadProcess> process);  // start-up step: the products and their prices
    static void QueryPurchases();                     // grants what was paid for and never came
    static const char* Store();                       // the screen of this build's store
    static void OpenStore();
    static void OpenStoreFor(int item);  // at the page that has it
    static bool HaveAds(AdsType type);
};
