#include "game/screens/BattleScreen.h"

#include "framework/ui/FontSetting.h"

std::string BattleScreen::WhyNot(const std::string& control) const {
    if (control != "UIInteractionNode") return "3252";
    bool isAnyNear = std::any_of(handNode->interNodes.begin(), handNode->interNodes.end(),
                                 [](auto& node) { return node->sceneObject().activeInHierarchy(); });
    return isAnyNear ? "3251" : "3250";
}

void BattleScreen::Answer(const std::string& text) {
    if (text.empty()) return;
    answer->sceneObject().GetComponentInChildren<Label>(true)->SetKey(text);
    answer->Show();
}

void BattleScreen::InterfaceBtn() {
    auto nearest = handNode->Nearest();
    nearest ? nearest->btn->OnClickAction() : Answer(WhyNot("UIInteractionNode"));
}
