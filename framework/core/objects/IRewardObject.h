#pragma once

#include "framework/core/objects/Targets.h"
#include "framework/core/values/Flags.h"

enum class RewardFlag { None = 0, NoAudio = 1, NoRecord = 2, NoPiaoZi = 4, NoDouble = 8 };
LAMPLIT_FLAGS(RewardFlag)

// Anything that can be granted: an item, a level, a bundle of them.
class IRewardObject : public virtual Module::IconObject, public virtual Module::ITextObject {
public:
    virtual int stationCode() const = 0;  // 0 can be granted, 1 is owned, 2 is full, -1 not now
    virtual float GetReward(float count, RewardFlag flag) = 0;  // the amount granted
};
