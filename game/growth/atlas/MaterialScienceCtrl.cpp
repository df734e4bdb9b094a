/*
 * Tracks which herbs the player has obtained. OnRestart rebuilds the list from the prop table and
 * the saved rows, then leaves it to Begin to report the step as finished. From StartBattle on, a
 * prop that is gained is looked up by ID, and its first gain saves a row and raises onUnlock.
 */
#include "game/growth/atlas/MaterialScienceCtrl.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/run/GameDebug.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveTables.h"
#include "game/flow/BattleController.h"
#include "game/progression/ItemEntities.h"

using Project::Data::MaterialScienceSaveData;
using Project::Data::PropData;

void MaterialScienceCtrl::StartBattle(EnterNodeType) {
    EventCenter::Register(Events::OnGetProp, {this, &MaterialScienceCtrl::OnGetProp});
}

void MaterialScienceCtrl::OnRestart(EnterNodeType) {
    materialScience.clear();
    for (auto& row : DataMgr::Instance().GetSqlService<PropData>().tableList()) {
        if (row.field != HerbsEntity::className) continue;
        auto saved = DataMgr::Instance().GetSqlService<MaterialScienceSaveData>().Where(
            [&](auto& one) { return one.targetId == row.ID; });
        // Rows are saved only on unlocking, so a herb without one starts as NotUnlocked.
        materialScience.push_back(New<MaterialScience>(
            row, saved ? MaterialScienceStation(saved->station) : MaterialScienceStation::NotUnlocked));
    }
    initMaterialScience = Step(&MaterialScienceCtrl::Begin);
}

void MaterialScienceCtrl::Begin() {
    initMaterialScience = nullptr;
    BattleController::NextFinishAction("initMaterialScience");
}

void MaterialScienceCtrl::OnGetProp(const Ref<PropEntity>& item, int) {
    // Props that are not in the list, such as those that are no herbs, end here quietly and never
    // reach the error log below.
    if (auto material = GetMaterialScienceData(item)) GetMaterialScience(material);
}

void MaterialScienceCtrl::GetMaterialScience(const Ref<MaterialScience>& material) {
    if (!material) return GameDebug::LogError("炼金材料为空");
    using enum MaterialScienceStation;
    // The exchange sets the new station and tests the old one at once, so a second gain of the
    // same herb neither inserts another row nor raises the event again.
    if (std::exchange(material->station, Unlock) == Unlock) return;
    MaterialScienceSaveData row;
    row.targetId = material->dbData.ID;
    row.station = int(Unlock);
    DataMgr::Instance().GetSqlService<MaterialScienceSaveData>().Insert(row);
    onUnlock(material);
}

Ref<MaterialScience> MaterialScienceCtrl::GetMaterialScienceData(const Ref<PropEntity>& item) const {
    for (auto& material : materialScience)
        if (item && material->dbData.ID == item->dbData.ID) return material;
    return {};
}
