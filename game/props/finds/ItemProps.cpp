/*
 * Handing over a recipe runs in order: reward, window, Destroy, and a save last.
 */
#include "game/props/finds/ItemProps.h"

#include "game/flow/BattleController.h"

void FormulaBase::OnInteractive() {
    entity->GetReward(1, RewardFlag::None);
    OnlyInteractiveOpenUI::OnInteractive();
    RunLogicalOnSelf(RunLogicalName::Destroy);
    BattleController::Save();
}
