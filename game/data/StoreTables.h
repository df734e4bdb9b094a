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
    int switchStation = 0;  // IapState
    std::string Point;      // place named to the advertisement service
    LAMPLIT_DESCRIBE(IapSqlData, (IRwardData), switchStation, Point)
};

struct IapData : IapSqlData {
    int type = 0;  // the store's tab
    std::string sku;
    int maxPay = 0;  // 0: no limit
    std::string showPrice;
    float orignPrice = 0;
    int orignCount = 0;
    float sale = 0;
    LAMPLIT_DESCRIBE(IapData, (IapSqlData), type, sku, maxPay, showPrice, orignPrice, orignCount, sale)
};

struct AdsData : IapSqlData {
    int showPosition = 0, type = 0;
    std::string rewardCount2, adsArg1, adsArg2, adsArg3;
    int maxPay = 0;
    int adsType = 0;  // AdsType
    int SVLabel = 0;
    LAMPLIT_DESCRIBE(AdsData, (IapSqlData), showPosition, type, rewardCount2, adsArg1, adsArg2, adsArg3,
                     maxPay, adsType, SVLabel)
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
