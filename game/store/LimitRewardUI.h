#pragma once

#include "game/store/LimitRewardCtrl.h"
#include "game/store/ShopItem.h"

// The level's present offer, while its time runs.
class LimitRewardUI : public UIViewBase {
    LAMPLIT_OBJECT(LimitRewardUI, (UIViewBase), ok, back, picture, title, remain, price, adsIcon, rewardIcon)

public:
    Ref<UIBtnBase> ok, back;
    Ref<RewardLine> picture;
    Ref<Text> title, remain, price;
    Ref<SceneObject> adsIcon;
    std::vector<Ref<RewardLine>> rewardIcon;

    void OnChildStart() override;
    void OnOpenStart() override;
    void Refresh(const Args& args) override;
    void OnFrame() override;

private:
    void OnOk();
    void OnBack();
    Pin<CommonLimitRewardBag> rewardBag;
    bool isCancle = false;  // asks whether to leave
};
