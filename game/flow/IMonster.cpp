#include "game/flow/IMonster.h"

#include "game/flow/BattleController.h"

std::vector<Ref<IMonster>> IMonsterCtrl::Living() {
    auto ctrl = BattleController::GetCtrl<IMonsterCtrl>();
    auto all = ctrl ? ctrl->monsters() : std::vector<Ref<IMonster>>();
    std::erase_if(all, [](auto& monster) { return !monster || !monster->isAlive(); });
    return all;
}
