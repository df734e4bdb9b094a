#pragma once

#include <string>

#include "engine/object/Describe.h"

// What the store offers.
namespace Project::Data {

// A bundle of rewards.
struct IRwardData {
    int ID = 0;
    std::string title, des, getDes, icon;  // empty: those of the only reward
    int level = 0;                         // order in the store
    std::string rewardID, rewardCount;
    int deadTune = 0;  // seconds that a timed offer runs
    LAMPLIT_DESCRIBE(IRwardData, (), ID, title, des, getDes, icon, level, rewardID, rewardCount, deadTune)
};

struct IapSqlData : IRwardData {
    int type = 0;  // page of the store: of StoreUI for a product, of StoreUIChinese for an advertisement
    int switchStation = 0;  // IapState
    std::string Point;      // place named to the advertisement service
    LAMPLIT_DESCRIBE(IapSqlData, (IRwardData), type, switchStation, Point)
};

struct IapData : IapSqlData {
    std::string sku;
    int maxPay = 0;  // 0: no limit
    std::string showPrice;
    float orignPrice = 0;
    int orignCount = 0;
    float sale = 0;
    LAMPLIT_DESCRIBE(IapData, (IapSqlData), sku, maxPay, showPrice, orignPrice, orignCount, sale)
};

struct AdsData : IapSqlData {
    int showPosition = 0;      // where else it is offered: 3 for a while in a level, 6 at the furnace
    std::string rewardCount2;  // since the blood moon
    std::string adsArg1;       // 1: both stores sell it, 2: only StoreUIChinese, 3: only StoreUI
    std::string adsArg2;       // its page of StoreUI
    std::string adsArg3;       // the kind of StoreOffer
    int maxPay = 0;
    int adsType = 0;  // AdsType
    int SVLabel = 0;
    LAMPLIT_DESCRIBE(AdsData, (IapSqlData), showPosition, rewardCount2, adsArg1, adsArg2, adsArg3, maxPay,
                     adsType, SVLabel)
};

struct ServiceData {
    int ID = 0;
    std::string icon, des, getdes;
    std::string field;  // the service's class; empty: GameService
    int switchStation = 0, global = 0;
    std::string title;
    LAMPLIT_DESCRIBE(ServiceData, (), ID, icon, des, getdes, field, switchStation, global, title)
};

// The lottery's pool.
struct LuckyDrawData {
    int ID = 0;
    int RewardID = 0;  // a weapon
    float randomWeight = 0;
    int Conversion = 0;  // souls instead of a weapon that the player has
    LAMPLIT_DESCRIBE(LuckyDrawData, (), ID, RewardID, randomWeight, Conversion)
};

}  // namespace Project::Data
