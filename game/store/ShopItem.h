#pragma once

#include "framework/ui/UIBtnBase.h"
#include "game/progression/RewardLine.h"
#include "game/store/StoreOffer.h"

// A bundle in the store, with what it costs.
class ShopItem : public Component {
    LAMPLIT_OBJECT(ShopItem, (Component), title, off, costCount, remainTime, picture, rewardIcon, adsBuy,
                   xueYueIcon, shopButton, Buy)

public:
    static constexpr bool bindsByName = true;
    Ref<Text> title;
    Ref<Text> off;            // on its badge
    Ref<Text> costCount;      // for money,
    Ref<SceneObject> adsBuy;  // to watch,
    Ref<Text> remainTime;     // or taken
    Ref<RewardLine> picture;
    std::vector<Ref<RewardLine>> rewardIcon;  // its lines
    Ref<SceneObject> xueYueIcon;              // blood moon: it gives more
    Ref<UIBtnBase> shopButton;

    void SetItem(const Pin<StoreOffer>& value);
    virtual void Buy();
    void OnFrame() override;

protected:
    Pin<StoreOffer> offer;
};
