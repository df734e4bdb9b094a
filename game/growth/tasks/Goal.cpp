#include "game/growth/tasks/Goal.h"

#include "game/data/DataMgr.h"
#include "game/flow/BattleController.h"
#include "game/progression/UnfinishedGrant.h"

void Goal::Register() {
    if (std::exchange(isRegistered, true)) return;
    for (auto& source : sources) source.begin();
}

void Goal::UnRegister() {
    if (!std::exchange(isRegistered, false)) return;
    for (auto& source : sources) source.end();
}

void Goal::Claim(const std::vector<Pin<RewardContent>>& reward, float amount, RewardFlag flag,
                 const std::function<void()>& claimed) {
    DataMgr::Instance().Together([&] {
        std::vector<Ref<PropEntity>> items;
        for (auto& line : reward) {
            Guarded("a line of a reward", [&] { line->GetReward(amount, flag); });
            if (auto item = line->reward.As<PropEntity>()) items.push_back(item);
        }
        claimed();
        UnfinishedGrant::Note(items);
    });
    BattleController::Save();
}
