#pragma once

#include <string>
#include <vector>

#include "engine/object/Describe.h"

// The player's lasting progress. Names and types of the columns stay for good, also of those that nothing
// uses. A new one is added to databases of older builds, where it has its field's default.
namespace Project::Data {

// One row: the account. Currencies are kept as enciphered texts.
struct PlayerSaveData {
    int totalChakras = 0, totalSoul = 0, totalOperators = 0;
    std::string chakras, soul, operators;
    int consumChakras = 0, consumSoul = 0, consumOperators = 0;
    std::string playerName;
    int64_t expire = 0;  // of the game server's token
    std::string token, playerId, userType;
    int giftConsume = 0;  // spent on talents since they were last reset
    int ID = 0;
    LAMPLIT_DESCRIBE(PlayerSaveData, (), totalChakras, totalSoul, totalOperators, chakras, soul, operators,
                     consumChakras, consumSoul, consumOperators, playerName, expire, token, playerId,
                     userType, giftConsume, ID)
};

// One row, ID 1: bought for good.
struct PlayerSaveDataAdd {
    std::string arg1;  // added to the most health
    std::string arg2;  // and to the most stamina
    std::string arg3, arg4, arg5, arg7, arg8, arg9;
    int ID = 0;
    LAMPLIT_DESCRIBE(PlayerSaveDataAdd, (), arg1, arg2, arg3, arg4, arg5, arg7, arg8, arg9, ID)
};

struct IapSaveData {
    int ID = 0;
    int iapId = 0;
    std::string orderId;
    int station = 0;  // 1: granted
    std::string plantOrder, sku;
    LAMPLIT_DESCRIBE(IapSaveData, (), ID, iapId, orderId, station, plantOrder, sku)
};

struct MissionSaveData {
    int ID = 0;
    int missionID = 0, station = 0;  // CommonStation
    float crossTime = 0;             // the best one, in seconds
    LAMPLIT_DESCRIBE(MissionSaveData, (), ID, missionID, station, crossTime)
};

struct ServiceSaveData {
    int ID = 0;
    int targetId = 0;
    std::string deadLine;
    LAMPLIT_DESCRIBE(ServiceSaveData, (), ID, targetId, deadLine)
};

struct GiftSaveData {
    int ID = 0;
    int targetId = 0, station = 0;  // GiftStation
    LAMPLIT_DESCRIBE(GiftSaveData, (), ID, targetId, station)
};

struct WeaponSaveData {
    int ID = 0;
    int weaponID = 0, equipSkin = 0, level = 0;
    int equipIndex = 0;  // -1: not equipped
    LAMPLIT_DESCRIBE(WeaponSaveData, (), ID, weaponID, equipSkin, level, equipIndex)
};

struct SkinSaveData {
    int ID = 0;
    std::string channel;
    int skinID = 0, station = 0;
    LAMPLIT_DESCRIBE(SkinSaveData, (), ID, channel, skinID, station)
};

struct PropSaveData {
    int ID = 0;
    int targetID = 0, station = 0;  // CollectionStation
    LAMPLIT_DESCRIBE(PropSaveData, (), ID, targetID, station)
};

struct DailyTaskSaveData {
    std::string getDes;
    int ID = 0;
    int targetID = 0, targetIndex = 0, targetStation = 0, targetCurrentCount = 0, targetDifficulte = 0,
        targetComleteCount = 0, targetRewardCount = 0;
    std::string targetRewardID;
    LAMPLIT_DESCRIBE(DailyTaskSaveData, (), getDes, ID, targetID, targetIndex, targetStation,
                     targetCurrentCount, targetDifficulte, targetComleteCount, targetRewardCount,
                     targetRewardID)

    // One row for each of the day's tasks, which live in a room above. IDs are their places, from 1 on.
    template <class Tasks>
    static std::vector<DailyTaskSaveData> GetSaveData(const Tasks& tasks) {
        std::vector<DailyTaskSaveData> rows;
        for (auto& task : tasks) rows.emplace_back().Record(int(rows.size()), *task);
        return rows;
    }
    template <class Task>
    void Record(int id, const Task& task) {
        auto& reward = task.taskReward;
        *this = {reward.getDes,
                 id,
                 task.dbData.ID,
                 task.index,
                 int(task.station),
                 task.currentCount,
                 reward.difficulte,
                 reward.completeCount,
                 int(reward.rewardContent->finalCount),
                 reward.rewardId};
    }
};

struct AchievementSaveData {
    int ID = 0;
    std::string type;  // AchievementData::field
    int currentCount = 0, currId = 0, complete = 0;
    int disCount = 0;  // shown; unlike currentCount it may go back
    LAMPLIT_DESCRIBE(AchievementSaveData, (), ID, type, currentCount, currId, complete, disCount)
};

struct CatSaveData {
    int ID = 0;
    int editorID = 0, missionId = 0;
    LAMPLIT_DESCRIBE(CatSaveData, (), ID, editorID, missionId)
};

struct TimeRewardSaveData {
    int ID = 0;
    int targetID = 0;
    std::string targetTime;
    LAMPLIT_DESCRIBE(TimeRewardSaveData, (), ID, targetID, targetTime)
};

struct AdsSaveData {
    int ID = 0;
    int Count = 0;
    LAMPLIT_DESCRIBE(AdsSaveData, (), ID, Count)
};

struct MonsterSaveData {
    int ID = 0;
    std::string monsterName;  // MonsterModelName
    int deadCount = 0;
    LAMPLIT_DESCRIBE(MonsterSaveData, (), ID, monsterName, deadCount)
};

struct MaterialScienceSaveData {
    int ID = 0;
    int targetId = 0, station = 0;
    LAMPLIT_DESCRIBE(MaterialScienceSaveData, (), ID, targetId, station)
};

struct MonsterAtlasSaveData {
    int ID = 0;
    int targetId = 0, station = 0;
    LAMPLIT_DESCRIBE(MonsterAtlasSaveData, (), ID, targetId, station)
};

}  // namespace Project::Data
