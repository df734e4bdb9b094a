#pragma once

#include "game/screens/SettingCommon.h"
#include "game/screens/battle/BattleScreen.h"

// The settings, in a level that waits meanwhile. From here one leaves it.
class BattleSettingUI : public SettingCommon {
    LAMPLIT_OBJECT(BattleSettingUI, (SettingCommon), exitBtn)

public:
    Ref<UIBtnBase> exitBtn;

    void OnChildStart() override {
        SettingCommon::OnChildStart();
        exitBtn->AddListener([] { BattleScreen::AskToLeave(); });
    }
};
