#pragma once

#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "game/flow/BattleTypes.h"

// A rest by the wayside heals who watches for it. The battle stands still meanwhile.
class BuffSelect : public UIViewBase {
    LAMPLIT_OBJECT(BuffSelect, (UIViewBase), back, resetHP, desText, btnText, isDream)

public:
    Ref<UIBtnBase> back, resetHP;
    Ref<Text> desText, btnText;
    bool isDream = false;  // it is dreamt

    void OnChildStart() override;
    void OnOpenStart() override;
    void OnCloseComplete() override;
    void ClickResetHP();
};
