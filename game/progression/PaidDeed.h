#pragma once

#include "game/progression/RewardBag.h"

// A bundle that also does something for the player, in the same change of the progress as what it grants:
// whenever the game ends, there is both or neither.
class PaidDeed : public RewardBag {
    LAMPLIT_OBJECT(PaidDeed, (RewardBag))

public:
    using RewardBag::GetReward;
    PaidDeed(const Ref<Iap>& iap, std::function<void()> deed) : RewardBag(iap), deed(std::move(deed)) {}

    float GetReward(float count, RewardFlag flag) override {
        float granted = RewardBag::GetReward(count, flag);
        deed();
        return granted;
    }

private:
    const std::function<void()> deed;
};
