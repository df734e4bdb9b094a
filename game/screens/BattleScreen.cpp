#include "game/screens/BattleScreen.h"

#include "framework/ui/FontSetting.h"

std::string BattleScreen::WhyNot(const std::string& control) const {
    if (control != "UIInteractionNode") return "3252";
    std::string why = "3250";
    for (auto& node : handNode->interNodes) {
        if (!node->sceneObject().activeInHierarchy()) continue;
        if (node->lookPoint && node->lookPoint->isInReach()) return "3263";  // but beside where he looks
        why = "3251";
    }
    return why;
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
