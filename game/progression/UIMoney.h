#pragma once

#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "game/progression/MoneyInfo.h"

// How much of a currency the player has. A tap leads to the store.
class UIMoney : public Component {
    LAMPLIT_OBJECT(UIMoney, (Component), plusBtn, moneyCount, moneyType, OnClickPlus)

public:
    static constexpr bool bindsByName = true;
    Ref<UIBtnBase> plusBtn;
    Ref<Text> moneyCount;
    MoneyType moneyType = MoneyType::Soul;

    void OnCreated() override;
    void OnDestroyed() override { MoneyInfo::onMoneyChanged.Remove({this, &UIMoney::OnChange}); }
    void OnClickPlus();

private:
    void OnChange(MoneyType type, int);
};
