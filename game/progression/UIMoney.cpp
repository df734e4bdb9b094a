#include "game/progression/UIMoney.h"

#include "game/progression/Commercialize.h"

void UIMoney::OnCreated() {
    OnChange(moneyType, 0);
    MoneyInfo::onMoneyChanged.Add({this, &UIMoney::OnChange});
}

void UIMoney::OnClickPlus() {
    Commercialize::OpenStore();
}

void UIMoney::OnChange(MoneyType type, int) {
    auto money = MoneyInfo::GetMoneyEntity(moneyType);
    if (type == moneyType && money) moneyCount->text = std::to_string(money->count());
}
