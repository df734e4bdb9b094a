#include "game/growth/GrowthClasses.h"

#include "engine/loop/State.h"
#include "framework/ui/Bindings.h"
#include "game/flow/BattleController.h"
#include "game/flow/BattleSystems.h"
#include "game/growth/alchemy/AlchemyUI.h"
#include "game/growth/artifacts/FaqiUI.h"
#include "game/growth/artifacts/Refinery.h"
#include "game/growth/bag/BagUI.h"
#include "game/growth/forge/WeaponUpgradeUI.h"
#include "game/player/weapons/WeaponManager.h"

template <class... All>
static void AddViews() {
    (Bindings::Add<All>(), ...);
}

// "growth.pills.20075": seconds that it still works; "growth.levels.23001"; "growth.entries.20301";
// "growth.refined": an artifact whose new entries wait for the player's choice
static Json TellGrowth() {
    Json pills = Json::object(), levels = Json::object(), entries = Json::object();
    if (auto furnace = BattleController::GetCtrl<AlchemyCtrl>())
        for (auto& slot : furnace->DanYaoBuffConfigs)
            if (slot.isActive) pills[std::to_string(slot.alchemyEntity->dbData.ID)] = slot.time;
    for (auto& [id, weapon] : WeaponManager::weaponAllEntitys) levels[std::to_string(id)] = weapon->level;
    if (auto artifacts = FaqiCtrl::Get())
        for (auto& item : artifacts->GetAllFaqiIsGetted()) {
            std::string text;
            for (auto& entry : item->entryList) text += (text.empty() ? "" : ",") + entry->GetSaveData();
            entries[std::to_string(item->entity->dbData.ID)] = text;
        }
    auto drawn = Refinery::Drawn();
    int refined = drawn ? drawn->entity->dbData.ID : 0;
    return Json{{"pills", pills}, {"levels", levels}, {"entries", entries}, {"refined", refined}};
}

void AddGrowthClasses() {
    AddViews<AlchemyMakings, AlchemyUI, BagCell, BagUI, FaqiItemUI, FaqiUI, FaqiXilianPopup, FormulaItem,
             GetFormulaUI, UpgradeSlider, WeaponToggle, WeaponUpgradeSelectUI, WeaponUpgradeUI>();
    BattleSystems::Add<AlchemyCtrl>();
    PropEntity::Add<AlchemyEntity>();
    State::Add("growth", TellGrowth);
}
