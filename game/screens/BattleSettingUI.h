#pragma once

#include "framework/ui/CommonPopup.h"
#include "game/flow/BattleController.h"
#include "game/flow/BattleProcedure.h"
#include "game/screens/GameUI.h"
#include "game/screens/SettingCommon.h"

// The settings, in a level that waits meanwhile. From here one leaves it.
class BattleSettingUI : public SettingCommon {
    LAMPLIT_OBJECT(BattleSettingUI, (SettingCommon), exitBtn)

public:
    Ref<UIBtnBase> exitBtn;

    void OnClickExitBtn() {
        auto& level = BattleController::ctrlProcedure();
        bool isKept = level && level->mode() != GameMode::Black;
        CommonPopup::Ask(isKept ? "1807" : "1810", {{nullptr, "1803"}, {GameUI::Leave, "1808"}});
    }
    void OnChildStart() override {
        SettingCommon::OnChildStart();
        exitBtn->AddListener({this, &BattleSettingUI::OnClickExitBtn});
    }
};
