#pragma once

#include <string>

#include "engine/object/Describe.h"

namespace Project::Data {

struct MissionData {
    int ID = 0;
    int difficulte = 0, mode = 0;
    std::string icon, title, des, unlockDes;
    int unlockMission = 0, unlockIap = 0;
    LAMPLIT_DESCRIBE(MissionData, (), ID, difficulte, mode, icon, title, des, unlockDes, unlockMission,
                     unlockIap)
};

// One stage of an achievement; the stages of one field belong together.
struct AchievementData {
    int ID = 0;
    std::string title, des, icon;
    int targetCount = 0;
    std::string reward, rewardCount;
    std::string field;  // the class that counts, without "Ach."
    std::string getDes;
    int lastid = 0;  // the stage before; 0 for the first
    int hide = 0;
    LAMPLIT_DESCRIBE(AchievementData, (), ID, title, des, icon, targetCount, reward, rewardCount, field,
                     getDes, lastid, hide)
};

struct DailyTaskData {
    int ID = 0;
    std::string icon, taskName, taskContent;
    int autoMustShow = 0;
    std::string field;
    int canDouble = 0;
    std::string rate, taskComplete, getDes, rewardCount, rewardRate, reward;
    LAMPLIT_DESCRIBE(DailyTaskData, (), ID, icon, taskName, taskContent, autoMustShow, field, canDouble, rate,
                     taskComplete, getDes, rewardCount, rewardRate, reward)
};

struct MapData {
    int ID = 0;
    int mapId = 0;
    std::string mapName, areaName;
    int areaCount = 0;
    LAMPLIT_DESCRIBE(MapData, (), ID, mapId, mapName, areaName, areaCount)
};

struct TipsData {
    int ID = 0;
    std::string Name;
    int Type = 0;
    std::string TypeText, Content;
    LAMPLIT_DESCRIBE(TipsData, (), ID, Name, Type, TypeText, Content)
};

}  // namespace Project::Data
