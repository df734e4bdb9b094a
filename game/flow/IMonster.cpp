#include "game/flow/IMonster.h"

#include <algorithm>

#include "game/flow/BattleController.h"

std::vector<Ref<IMonster>> IMonsterCtrl::Living() {
    auto ctrl = BattleController::GetCtrl<IMonsterCtrl>();
    auto all = ctrl ? ctrl->monsters() : std::vector<Ref<IMonster>>();
    std::erase_if(all, [](auto& monster) { return !monster || !monster->isAlive(); });
    return all;
}

bool IMonsterCtrl::isGreatFight() {
    auto all = Living();
    return std::any_of(all.begin(), all.end(),
                       [](auto& monster) { return monster->isFighting() && monster->isGreat(); });
}
