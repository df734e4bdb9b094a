#include "game/screens/BattleScreen.h"

#include "engine/ui/Text.h"
#include "game/screens/PlayerInputCtrl.h"

void BattleScreen::InterfaceBtn() {
    if (auto nearest = handNode->Nearest()) nearest->btn->OnClickAction();
}

void BattleScreen::PlaceForKeys(const std::vector<Ref<UIBtnBase>>& buttons) {
    leftJoyStick->sceneObject().GetComponent<CanvasGroup>()->alpha = 0;
    for (auto& button : buttons) {
        auto name = PlayerInputCtrl::keyOf(button->sceneObject().name);
        auto* cap = RectTransform::Of(button->transform().Find("Key"));
        if (!cap || name.empty()) continue;
        cap->sceneObject().SetActive(true);
        auto text = cap->sceneObject().GetComponentInChildren<Text>();
        text->text = name;
        cap->sizeDelta(
            {std::max(cap->sizeDelta().x, text->preferredSize(0).x + text->size), cap->sizeDelta().y});
    }
}
