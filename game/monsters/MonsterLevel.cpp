/*
 * Settles which data row a monster gets and takes its numbers and animator from it. For a default
 * monster the mission's row from RowFor goes before the spawner's own.
 */
#include "game/monsters/MonsterLevel.h"

#include "framework/core/run/GameDebug.h"
#include "game/data/DataMgr.h"
#include "game/flow/BattleController.h"
#include "game/monsters/Monster.h"
#include "game/monsters/MonsterCtrl.h"

int MonsterConfig::RowFor(const MonsterModelName& name, int missionId, int otherwise) const {
    for (auto& kind : config) {
        if (kind.name != name) continue;
        for (auto& mission : kind.missionConfig)
            if (mission.missionId == missionId) return mission.targetId;
        // The first entry with this name decides, even when it lacks the mission.
        break;
    }
    return otherwise;
}

MonsterLevel::MonsterLevel(int index, const MonsterLeveEditor& editorData, bool isdefault, Monster& monster)
    : index(index), editorData(editorData) {
    auto ctrl = BattleController::GetCtrl<MonsterCtrl>();
    // Refers to the member's copy, so the caller's settings keep their row.
    int& row = this->editorData.dataId;
    if (isdefault && ctrl && ctrl->levelConfig)
        row = ctrl->levelConfig->RowFor(monster.modelName(), BattleController::missionId(), row);
    dbData = DataMgr::Instance().GetSqlService<MonsterData>().WhereID(row);
    if (!dbData) {
        // From here dbData stays empty, the attributes stay 0 and the animator keeps its
        // controller.
        GameDebug::LogError("怪物ID不对", monster.sceneObject().name);
        return;
    }
    attribute = MonsterAttribute(*dbData);
    auto& controller = editorData.animatorController;
    if (!controller || monster.animator().controller == controller) return;
    monster.animator().controller = controller;
    if (auto animations = monster.animatorCtrl()) animations->ChangeController();
}
