#pragma once

#include <tuple>

#include "framework/data/PlayerInfo.h"
#include "game/data/ItemTables.h"
#include "game/data/MissionTables.h"
#include "game/data/MonsterTables.h"
#include "game/data/PlayerTables.h"
#include "game/data/SaveTables.h"
#include "game/data/StoreTables.h"

namespace Project::Data {

// Every table of Config.db: each has a text of its name in content/tables.
using ConfigTables =
    std::tuple<LuckyDrawData, BuffData, DropData, GiftData, IapData, MissionData, MonsterData, PlayerData,
               PropData, ServiceData, TipsData, WeaponPartData, WeaponData, MonsterSkillData, DailyTaskData,
               AchievementData, AtlasData, AdsData, MapData, TongYong, AlchemyData, FaqiData, EntryData,
               BulletData, SkinData>;

// Every table of Data.db.
using SaveTables =
    std::tuple<PlayerSaveData, PlayerSaveDataAdd, Module::PlayerInfoSaveData, IapSaveData, MissionSaveData,
               ServiceSaveData, GiftSaveData, WeaponSaveData, SkinSaveData, PropSaveData, DailyTaskSaveData,
               AchievementSaveData, CatSaveData, TimeRewardSaveData, AdsSaveData, MonsterSaveData,
               MaterialScienceSaveData, MonsterAtlasSaveData>;

// Calls visit with a pointer to each row class of a list; it is null, only its type counts.
template <class List, class Visit>
void ForEachTable(Visit visit) {
    [&]<class... Rows>(std::tuple<Rows...>*) {
        (visit(static_cast<Rows*>(nullptr)), ...);
    }(static_cast<List*>(nullptr));
}

}  // namespace Project::Data
