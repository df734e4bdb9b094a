#include "game/progression/UIMoney.h"

#include "engine/time/Time.h"
#include "framework/ui/UIController.h"
#include "game/flow/Palette.h"
#include "game/progression/Commercialize.h"

void UIMoney::OnEnabled() {
    if (auto money = MoneyInfo::GetMoneyEntity(moneyType)) Show(money->count());
}

void UIMoney::OnFrame() {
    constexpr double duration = 0.7;
    auto money = MoneyInfo::GetMoneyEntity(moneyType);
    double count = money ? money->count() : shown;
    if (count <= shown) {
        isSeen = false;
        if (count < shown || from != shown) Show(count);
        return;
    }
    auto screen = sceneObject().GetComponentInParent<UIViewBase>();
    bool isCovered = UIController::isBusy() || (screen && screen->uiConfig != UIController::currentUI());
    if (!std::exchange(isSeen, !isCovered) || isCovered) return;
    double begin = from;
    Show(std::min(count, shown + std::max((count - begin) * Time::unscaledDeltaTime() / duration, 0.2)));
    if (shown < count) moneyCount->color = Palette::gold, from = begin;
}

void UIMoney::Show(double value) {
    shown = from = value;
    moneyCount->text = std::to_string(int(value));
    moneyCount->color = quiet;
}

void UIMoney::OnClickPlus() {
    Commercialize::OpenStoreFor(int(moneyType));
}
