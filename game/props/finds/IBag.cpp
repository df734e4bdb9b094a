#include "game/props/finds/IBag.h"

#include "framework/ui/CommonPopup.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleController.h"
#include "game/progression/PropEntity.h"

void IBag::BackToHud() {
    UIController::Open(BattleController::screen(), UITweenType::None, OpenFlag::Insertion);
}

void IBag::Explain(const Ref<PropEntity>& item) {
    if (item->dropType != DropType::AlwaysShowAndPopup) return;
    item->GetIcon("Normal",
                  [item](const Pin<Sprite>& icon) { CommonPopup::Popup("", item->GetText("GetDes"), icon); });
}
