#pragma once

#include <string>

#include "engine/object/Describe.h"

// Items and what is made of them. Columns named title, des, getDes and the like hold keys of texts; lists in
// a text are separated by "_", and lists of one row that belong together are equally long.
namespace Project::Data {

// What the collections screen shows.
struct ICollectionData {
    int isCollection = 0;
    std::string icon;
    int collectionType = 0, collectionIndex = 0;  // CollectionType; order among its kind
    LAMPLIT_DESCRIBE(ICollectionData, (), isCollection, icon, collectionType, collectionIndex)
};

struct PropData : ICollectionData {
    int ID = 0;
    int putBag = 0;  // 1: it goes into the bag
    int sameFoder = 0;
    int bagShowCount = 0;  // 1: more of it adds to the entry in the bag, else each grant makes a new entry
    int bagShowUse = 0;
    std::string prefab;  // its model below Props/Watch
    std::string from, title, des, bagDes, getDes, highIcon, miniIcon;
    std::string field;  // class of its entity; empty: PropEntity
    std::string Server, levelID;
    int DropType = 0;  // how picking it up is announced
    int Grade = 0;     // PropQuality
    std::string EffectDes;
    std::string propArg1, propArg2, propArg3;  // by the mission's difficulty
    std::string UseDes;
    LAMPLIT_DESCRIBE(PropData, (ICollectionData), ID, putBag, sameFoder, bagShowCount, bagShowUse, prefab,
                     from, title, des, bagDes, getDes, highIcon, miniIcon, field, Server, levelID, DropType,
                     Grade, EffectDes, propArg1, propArg2, propArg3, UseDes)
};

// One of the rewards, chosen by weight, in a number from min to max.
struct DropData {
    int ID = 0;  // 0 and 1 mean no drop and have no row
    float noDropRate = 0;
    int saveData = 0;
    std::string rewardID, min, max, weight;
    LAMPLIT_DESCRIBE(DropData, (), ID, noDropRate, saveData, rewardID, min, max, weight)
};

struct BulletData {
    int ID = 0;
    int type = 0;  // BulletType
    int propId = 0;
    std::string costType, costCount;
    int createCount = 0, adId = 0;
    std::string Des;
    LAMPLIT_DESCRIBE(BulletData, (), ID, type, propId, costType, costCount, createCount, adId, Des)
};

struct AlchemyData {
    int ID = 0;
    int type = 0;                                                                    // AlchemyType
    std::string Material1From, Material2From, Material3From, rewardID, rewardCount;  // the ingredients
    int propId = 0, FormulaID = 0;
    float Pdouble = 0, IfDouble = 0;
    int UpperLimit = 0;
    int BuffType = 0;
    std::string attrType, Des, RewardDes;
    float Times = 0;  // seconds
    std::string Arg1, Arg2;
    float Arg3 = 0;
    LAMPLIT_DESCRIBE(AlchemyData, (), ID, type, Material1From, Material2From, Material3From, rewardID,
                     rewardCount, propId, FormulaID, Pdouble, IfDouble, UpperLimit, BuffType, attrType, Des,
                     RewardDes, Times, Arg1, Arg2, Arg3)
};

// Single numbers and ids that the game asks for: DataMgr::CommonData.
struct TongYong {
    int ID = 0;
    std::string lockID;
    float value = 0;
    LAMPLIT_DESCRIBE(TongYong, (), ID, lockID, value)
};

}  // namespace Project::Data
