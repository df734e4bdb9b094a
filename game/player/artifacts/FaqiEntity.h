#pragma once

#include "game/progression/PropEntity.h"

// An artifact as an item.
class FaqiEntity : public PropEntity {
    LAMPLIT_OBJECT(FaqiEntity, (PropEntity))

public:
    using PropEntity::GetReward;
    using PropEntity::PropEntity;

    float GetReward(float count, int editorId, const std::vector<std::string>& match,
                    RewardFlag flag) override;
};
