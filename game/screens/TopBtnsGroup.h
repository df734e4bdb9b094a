#pragma once

#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleTypes.h"

// The row along the top of the battle screen: each button opens a screen.
class TopBtnsGroup : public Component {
    LAMPLIT_OBJECT(TopBtnsGroup, (Component), setBtn)

public:
    static constexpr bool bindsByName = true;
    Ref<UIBtnBase> setBtn;

    void OnSetBtn() {  // not for who is dying: there would be no way back
        if (UIController::canPhysiceback()) UIController::Open("BattleSettingUI", UITweenType::None, {2});
    }
    void OnStart() override { setBtn->AddListener({this, &TopBtnsGroup::OnSetBtn}); }
};
