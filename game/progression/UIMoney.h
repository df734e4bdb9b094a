#pragma once

#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "game/progression/MoneyInfo.h"

// How much of a currency the player has. What comes in is counted up before the player's eyes, once nothing
// lies over the screen. A tap leads to the store.
class UIMoney : public Component {
    LAMPLIT_OBJECT(UIMoney, (Component), plusBtn, moneyCount, moneyType, OnClickPlus)

public:
    static constexpr bool bindsByName = true;
    Ref<UIBtnBase> plusBtn;
    Ref<Text> moneyCount;
    MoneyType moneyType = MoneyType::Soul;

    void OnCreated() override { quiet = moneyCount->color; }
    void OnEnabled() override;
    void OnFrame() override;
    void OnClickPlus();

private:
    void Show(double value);
    double shown = 0, from = 0;
    bool isSeen = false;
    Color quiet;
};
