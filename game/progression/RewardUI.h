#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "framework/core/objects/IRewardObject.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleTypes.h"

// Shows what the player got.
class RewardUI : public UIViewBase {
    LAMPLIT_OBJECT(RewardUI, (UIViewBase), title, icon, lit, rewardDes, ok, canvas, PopupDi)

public:
    Ref<Text> title, rewardDes;
    Ref<Image> icon, lit;  // its strokes and its lit piece
    Ref<UIBtnBase> ok;
    Ref<CanvasGroup> canvas;  // comes when the icon is there
    Ref<Image> PopupDi;       // dims what is behind, but not the furnace

    static void OpenRewardUI(const Ref<IRewardObject>& reward) {
        UIController::Popup("RewardUI", UITweenType::None, {reward});
    }

    void OnChildStart() override { ok->AddListener({this, &RewardUI::Back}); }
    void Refresh(const Args& args) override;
};
