/*
 * Adds the doubling rule for herbs, and an item that heals the player from the bag during a
 * mission.
 */
#include "game/progression/ItemEntities.h"

#include "framework/core/values/ExtendUtil.h"
#include "game/flow/BattleController.h"
#include "game/progression/AboveProgression.h"
#include "game/progression/BagManager.h"

bool HerbsEntity::isDoubled() const {
    return AboveProgression::isDoubleGetByHerbs();
}

float HPEntity::GetReward(float count, int editorId, const std::vector<std::string>& match, RewardFlag flag) {
    float granted = PropEntity::GetReward(count, editorId, match, flag);
    // Smaller grants, such as 0 when nothing was taken, don't cause a save.
    if (granted >= 0.9f) BattleController::Save();
    return granted;
}

bool HPEntity::IsShowButton(const Ref<IMatch>& prop, const Ref<BagItem>&) {
    return !prop && AboveProgression::isPlayerHurt();
}

int HPEntity::health() const {
    auto mission = BattleController::GetCurMission();
    // Difficulty 0 reads argument 1 and difficulty 2 reads argument 3; without a mission it is
    // argument 1.
    return ExtendUtil::ToInt(GetPropArg(mission ? int(mission->difficulte) + 1 : 1));
}

void HPEntity::OnUse() {
    // ConsumeItem stands last, so an item is taken only when it can heal.
    if (!BattleController::GetCurMission() || !AboveProgression::isPlayerHurt() ||
        !BagManager::ConsumeItem(dbData.ID, 1))
        return;
    AboveProgression::useMorphine(float(health()));
}
