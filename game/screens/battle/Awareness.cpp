#include "game/screens/battle/Awareness.h"

#include "game/flow/BattleController.h"
#include "game/monsters/Monster.h"

std::optional<FightState> Awareness() {
    auto ctrl = BattleController::GetCtrl<MonsterCtrl>();
    if (!ctrl) return {};
    auto most = FightState::Normal;
    for (auto& creator : ctrl->exitMonster)
        if (creator && creator->monster && creator->monster->isAlive())
            most = std::max(most, creator->monster->showUiState());
    return most;
}
