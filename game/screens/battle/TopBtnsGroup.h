#pragma once

#include "framework/core/events/RedPoint.h"
#include "framework/ui/UIBtnBase.h"
#include "game/flow/NodeBase.h"
#include "game/flow/TeachingName.h"
#include "game/screens/PlayerInputCtrl.h"

// The tokens along the top of the battle screen: each opens a screen. They come one by one with the lessons,
// and close up around those that are not there.
class TopBtnsGroup : public Component {
    LAMPLIT_OBJECT(TopBtnsGroup, (Component), faqiBtn, creatTip, upgradeRedPoint, setBtn, bagBtn, bagRedPoint,
                   storeBtn, shopRedPoint, taskBtn, taskRedpoint, mapBtn, mapTip, rewardBtn, rewardTip,
                   lanternBtn, spacing, columns)

public:
    static constexpr bool bindsByName = true;
    Ref<UIBtnBase> faqiBtn, setBtn, bagBtn, storeBtn, taskBtn, mapBtn, rewardBtn, lanternBtn;
    Ref<RedPoint> upgradeRedPoint, bagRedPoint, taskRedpoint;
    Ref<SceneObject> creatTip, shopRedPoint, mapTip, rewardTip;  // tips stay until the button is used
    float spacing = 108;
    int columns = 4;  // the next ones stand below: the middle belongs to the monsters

    void OnFaqiBtn();
    void OnSetBtn();
    void OnMapBtn();
    void OnRewardBtn();
    void RefeshGridPos();

    void LimiRewardChange(bool shown);
    void OnTeachingStart(TeachingName lesson);
    void OnTeachingComplete(TeachingName) { ShowButtons(); }
    void OnAllWeaponEmpty() { creatTip->SetActive(true); }
    void OnNextNode(const Ref<NodeBase>& node);

    void OnEnabled() override;
    void OnStart() override;
    void OnFrame() override;

private:
    void ShowButtons();
    PlayerInputCtrl::Hands shownFor = PlayerInputCtrl::Hands::Touch;
};
