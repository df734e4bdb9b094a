/*
 * Takes the greatest FightState among living monsters, which relies on the order of that enum's
 * values.
 */
#include "game/screens/battle/Awareness.h"

#include "game/flow/BattleController.h"

std::optional<FightState> Awareness() {
    auto ctrl = BattleController::GetCtrl<MonsterCtrl>();
    if (!ctrl) return {};
    auto most = FightState::Normal;
    for (auto& monster : IMonsterCtrl::Living()) most = std::max(most, monster->fightState());
    return most;
}
