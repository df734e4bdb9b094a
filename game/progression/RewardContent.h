#pragma once

#include "framework/core/objects/IRewardObject.h"
#include "game/flow/BattleTypes.h"

// One line of a bundle: a reward and how much of it.
class RewardContent : public Object, public IRewardObject {
public:
    const char* ClassName() const override { return "RewardContent"; }

    RewardContent(Pin<IRewardObject> reward, float count)
        : reward(std::move(reward)), dbCount(count), finalCount(count) {}
    const Pin<IRewardObject> reward;  // may be absent
    const float dbCount;
    float finalCount;  // of the last grant

    int stationCode() const override { return reward ? reward->stationCode() : 0; }
    float GetReward(float multiplier, RewardFlag flag) override;
    void GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) override;
    std::string GetText(const std::string& type) override;  // {0} in it is finalCount
};
