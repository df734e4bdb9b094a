#include "game/progression/RewardContent.h"

#include "framework/core/values/ExtendUtil.h"

float RewardContent::GetReward(float multiplier, RewardFlag flag) {
    if (!reward) return 0;
    finalCount = dbCount * multiplier;
    return reward->GetReward(finalCount, flag);
}

void RewardContent::GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) {
    if (reward) reward->GetIcon(type, std::move(callback));
}

std::string RewardContent::GetText(const std::string& type) {
    if (!reward) return "";
    std::string text = reward->GetText(type), count = Value(finalCount).ToString();
    // The texts of single items don't say how many.
    if (type == "GetDes" && finalCount != 1 && text.find("{0}") == text.npos) return text + " ×" + count;
    return ExtendUtil::Format(text, {count});
}
