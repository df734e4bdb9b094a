/*
 * Connects the growth screens, systems and items to the rest of the game, and reports their state
 * as JSON. AddGrowthClasses is the way in: it registers the types, two start steps and the
 * functions above it, which State then knows by name. The Tell functions only read, while the
 * actions act on the daily tasks, the achievements or the atlas. Some of the data belongs to
 * systems that can be absent, so these are looked up at each call and checked for null.
 */
#include "game/growth/GrowthClasses.h"

#include "engine/loop/State.h"
#include "engine/object/Classes.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/Bindings.h"
#include "game/data/DataMgr.h"
#include "game/flow/BattleController.h"
#include "game/flow/BattleSystems.h"
#include "game/flow/GamePlay.h"
#include "game/growth/alchemy/AlchemyUI.h"
#include "game/growth/ammunition/BulletBase.h"
#include "game/growth/ammunition/BulletCreatUI.h"
#include "game/growth/artifacts/FaqiUI.h"
#include "game/growth/artifacts/Refinery.h"
#include "game/growth/atlas/MaterialScienceCtrl.h"
#include "game/growth/atlas/MonsterAtlasUI.h"
#include "game/growth/bag/BagUI.h"
#include "game/growth/collections/CollectionUI.h"
#include "game/growth/forge/WeaponUpgradeUI.h"
#include "game/growth/tasks/DailyTaskUI.h"
#include "game/player/weapons/WeaponManager.h"

// "growth.pills.20075": seconds that it still works; "growth.levels.23001"; "growth.entries.20301";
// "growth.refined": an artifact whose new entries wait for the player's choice; "growth.found.20004": Get,
// NewGet; "growth.skins.23001": the look that it wears; "growth.pages.29002": kills of a known monster
static Json TellGrowth() {
    // All seven keys are in the result, whatever is absent: a missing system leaves its object
    // empty. A pill 20075 with 90 seconds left appears in pills as "20075": 90.
    Json pills = Json::object(), levels = Json::object(), entries = Json::object();
    if (auto furnace = BattleController::GetCtrl<AlchemyCtrl>())
        for (auto& slot : furnace->DanYaoBuffConfigs)
            if (slot.isActive) pills[std::to_string(slot.alchemyEntity->dbData.ID)] = slot.time;
    for (auto& [id, weapon] : WeaponManager::weaponAllEntitys) levels[std::to_string(id)] = weapon->level;
    if (auto artifacts = FaqiCtrl::Get())
        for (auto& item : artifacts->GetAllFaqiIsGetted()) {
            // The entries become one text with commas between them: data a and b give "a,b". An
            // artifact without entries is still listed, with an empty text.
            std::string text;
            for (auto& entry : item->entryList) text += (text.empty() ? "" : ",") + entry->GetSaveData();
            entries[std::to_string(item->entity->dbData.ID)] = text;
        }
    auto drawn = Refinery::Drawn();
    // 0 says that no artifact waits for a choice.
    int refined = drawn ? drawn->entity->dbData.ID : 0;
    Json found = Json::object(), skins = Json::object(), pages = Json::object();
    // Things not yet obtained are left out, so a missing ID means "not found" and not an error.
    for (auto& entry : Collection::collectionList)
        if (entry->target->isGet())
            found[std::to_string(entry->target->dbData.ID)] = EnumName(entry->station());
    for (auto& [id, weapon] : WeaponManager::weaponAllEntitys)
        if (weapon->equipSkin) skins[std::to_string(id)] = weapon->equipSkin->dbData.ID;
    if (auto atlas = BattleController::GetCtrl<MonsterAtlasCtrl>())
        for (auto& page : atlas->monsterAtlas)
            if (page->isUnlocked()) pages[std::to_string(page->dbData.ID)] = page->kills();
    return Json{{"pills", pills}, {"levels", levels}, {"entries", entries}, {"refined", refined},
                {"found", found}, {"skins", skins},   {"pages", pages}};
}

// "tasks": how far each of today's is, and its state. "achievements.TaoGuan": the same of the present tier,
// once it counts.
static Json TellTasks() {
    // An array, not an object, so the order of DailyTasks is kept.
    Json tasks = Json::array();
    for (auto& one : DailyTaskManager::Instance().DailyTasks)
        tasks.push_back({{"field", one->dbData.field},
                         {"count", one->currentCount},
                         {"station", EnumName(one->station)}});
    return tasks;
}
static Json TellAchievements() {
    // An achievement is listed only if it has a present tier, and then only with a count above or
    // below 0 or a lit red point. The tier is tested first because its ID and station are read
    // afterwards.
    Json all = Json::object();
    for (auto& one : AchievementManager::Instance().Achievements)
        if (auto& tier = one->currReward(); tier && (one->disCount || one->redPointIsOn()))
            all[one->field] = {
                {"tier", tier->dbData.ID}, {"count", one->disCount}, {"station", EnumName(tier->station())}};
    return all;
}

// "do TodaysTasks KillHead AdsWatch": these, in place of those that chance has chosen
static void ChooseTasks(const std::string& fields) {
    // Rows are gathered first and handed over at the end, so an unknown name throws before today's
    // tasks are touched.
    std::vector<Project::Data::DailyTaskData> rows;
    for (auto& field : ExtendUtil::Split(fields, ' ')) {
        // The size before the search shows whether this name added something. A name that several
        // rows share adds each of those rows.
        auto before = rows.size();
        for (auto& row : DataMgr::Instance().GetSqlService<Project::Data::DailyTaskData>().tableList())
            if (row.field == field) rows.push_back(row);
        if (rows.size() == before) throw std::runtime_error("there is no task " + field);
    }
    DailyTaskManager::Instance().Replace(rows);
}

// The names given to State are the first part of the paths described above the Tell functions,
// such as growth in "growth.pills.20075"; changing one changes the path for whoever asks.
void AddGrowthClasses() {
    Bindings::Add<AchievementItem, AchievementList, AchievementUI, DailyTaskItem, DailyTaskUI>();
    Bindings::Add<AlchemyMakings, AlchemyUI, BagCell, BagUI, BulletCreatUI, CollectionItem,
                  CollectionSkinItem, CollectionUI, FaqiItemUI, FaqiPlayer, FaqiUI, FaqiXilianPopup,
                  ForgeFire, FormulaItem, GetFormulaUI, MonsterAtlasItem, MonsterAtlasUI, UpgradeSlider,
                  WeaponToggle, WeaponUpgradeSelectUI, WeaponUpgradeUI>();
    Classes::Add<BulletBase>();
    BattleSystems::Add<AlchemyCtrl, MaterialScienceCtrl, MonsterAtlasCtrl>();
    // AlchemyCtrl picks its pills out of PropEntity::entityList by this type.
    PropEntity::Add<AlchemyEntity>();
    GamePlay::AddStep("AchievementManager", AchievementManager::Init);
    GamePlay::AddStep("DailyTaskManager", DailyTaskManager::Init);
    State::Add("growth", TellGrowth);
    State::Add("achievements", TellAchievements);
    State::Add("tasks", TellTasks);
    State::AddAction("TodaysTasks", ChooseTasks);
    State::AddAction("GMUnlockAchievement",
                     [](auto&) { AchievementManager::Instance().GMUnlockAchievement(); });
    // Passes each page to GetMonsterAtlas. Throws when the atlas system is absent, so the caller
    // hears of it instead of seeing nothing happen.
    State::AddAction("OpenAtlas", [](auto&) {
        auto atlas = BattleController::GetCtrl<MonsterAtlasCtrl>();
        if (!atlas) throw std::runtime_error("no level has begun");
        for (auto& page : atlas->monsterAtlas) atlas->GetMonsterAtlas(page);
    });
}
