#pragma once

#include "game/screens/SettingCommon.h"

// The settings, from the menu.
class SettingUI : public SettingCommon {
    LAMPLIT_OBJECT(SettingUI, (SettingCommon), cdkeyBtn, yhBtn)

public:
    Ref<UIBtnBase> cdkeyBtn;  // gift codes, where the shop allows them
    Ref<UIBtnBase> yhBtn;     // terms of use; Chinese shops

    void OnChildStart() override;

private:
    void SetCDK();
};
