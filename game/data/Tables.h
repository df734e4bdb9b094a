#pragma once

#include <boost/mp11.hpp>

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
    boost::mp11::mp_list<LuckyDrawData, BuffData, DropData, GiftData, IapData, MissionData, MonsterData,
                         PlayerData, PropData, ServiceData, TipsData, WeaponPartData, WeaponData,
                         MonsterSkillData, DailyTaskData, AchievementData, AtlasData, AdsData, MapData,
                         TongYong, AlchemyData, FaqiData, EntryData, BulletData, SkinData>;

// Every table of Data.db.
using SaveTables = boost::mp11::mp_list<PlayerSaveData, PlayerSaveDataAdd, Module::PlayerInfoSaveData,
                                        IapSaveData, MissionSaveData, ServiceSaveData, GiftSaveData,
                                        WeaponSaveData, SkinSaveData, PropSaveData, DailyTaskSaveData,
                                        AchievementSaveData, CatSaveData, TimeRewardSaveData, AdsSaveData,
                                        MonsterSaveData, MaterialScienceSaveData, MonsterAtlasSaveData>;

// Calls visit with a pointer to each row class of a list; it is null, only its type counts.
template <class List, class Visit>
void ForEachTable(Visit visit) {
    boost::mp11::mp_for_each<boost::mp11::mp_transform<std::add_pointer_t, List>>(visit);
}

}  // namespace Project::Data
