#pragma once

#include "game/data/IAttribute.h"

// The player and the equipment.
namespace Project::Data {

struct PlayerData : IAttribute {
    int ID = 0;
    LAMPLIT_DESCRIBE(PlayerData, (IAttribute), ID)
};

struct WeaponData : IAttribute {
    int ID = 0;
    int type = 0;       // WeaponType
    int fromStart = 0;  // 1: everybody has it
    int Quality = 0;    // 1 to 3
    std::string LuckyIcon, icon, WarehouseIcon, name;
    int ammoType = 0, propId = 0;
    std::string chargeWords;  // a line of PlayerDialogCtrl
    LAMPLIT_DESCRIBE(WeaponData, (IAttribute), ID, type, fromStart, Quality, LuckyIcon, icon, WarehouseIcon,
                     name, ammoType, propId, chargeWords)
};

// One upgrade of a weapon.
struct WeaponPartData : IAttribute {
    int ID = 0;
    std::string icon;
    int level = 0;
    int costType = 0;  // 1 chakras, 2 souls, 3 lottery tickets
    int cost = 0, weaponID = 0;
    LAMPLIT_DESCRIBE(WeaponPartData, (IAttribute), ID, icon, level, costType, cost, weaponID)
};

struct SkinData {
    int ID = 0;
    std::string icon;
    int weaponID = 0;
    std::string AchievementIcon, matPath;
    int title = 0, getDes = 0;
    int lockDes = 0;  // 0: owned from the start
    LAMPLIT_DESCRIBE(SkinData, (), ID, icon, weaponID, AchievementIcon, matPath, title, getDes, lockDes)
};

// A talent.
struct GiftData : IAttribute {
    int ID = 0;
    int branchType = 0, giftType = 0, index = 0;
    std::string icon;
    int title = 0, describe = 0;
    float giftArg1 = 0, giftArg2 = 0, giftArg3 = 0;
    int costType = 0, cost = 0;
    std::string giftPic, giftVideo;
    LAMPLIT_DESCRIBE(GiftData, (IAttribute), ID, branchType, giftType, index, icon, title, describe, giftArg1,
                     giftArg2, giftArg3, costType, cost, giftPic, giftVideo)
};

// An artifact.
struct FaqiData {
    int ID = 0;
    int propId = 0, type = 0;
    std::string title, icon, model, des;
    std::string function;     // ID of its entry in EntryData
    std::string probability;  // of an entry, for each slot, in percent
    std::string offset;       // for each slot, separated by "|": position and rotation in the hand
    LAMPLIT_DESCRIBE(FaqiData, (), ID, propId, type, title, icon, model, des, function, probability, offset)
};

// What an artifact can do. The first ten rows are functions of certain artifacts, the others are drawn by
// weight.
struct EntryData {
    int ID = 0;
    int type = 0;
    std::string classType, attrType, des, min, max;
    int needPercent = 0;
    float randomWeight = 0;
    float EntryArg1 = 0, EntryArg2 = 0, EntryArg3 = 0;
    LAMPLIT_DESCRIBE(EntryData, (), ID, type, classType, attrType, des, min, max, needPercent, randomWeight,
                     EntryArg1, EntryArg2, EntryArg3)
};

}  // namespace Project::Data
