#include "game/screens/BattleControl.h"

#include "engine/ui/Text.h"

void BattleControl::OnCreated() {
    UILocationRead::OnCreated();
    designed = static_cast<RectTransform&>(transform()).anchoredPosition();
}

void BattleControl::OnFrame() {
    if (shownFor != PlayerInputCtrl::hands) Arrange();
}

void BattleControl::NameKeyOf(const std::string& control) {
    key = control;
    ShowKey();
}

void BattleControl::Arrange() {
    shownFor = PlayerInputCtrl::hands;
    bool byTouch = PlayerInputCtrl::byTouch();
    auto& rect = static_cast<RectTransform&>(transform());
    if (place.SquaredLength() > 0) {
        rect.anchoredPosition(byTouch ? designed : place);
        rect.localScale(Vector3::one * (byTouch ? 1 : scale));
    }
    if (auto group = sceneObject().GetComponent<CanvasGroup>()) group->alpha = byTouch || isSeen;
    if (byTouch) ResetValue();
    ShowKey();
}

void BattleControl::ShowKey() {
    auto* cap = RectTransform::Of(transform().Find("Key"));
    if (!cap) return;
    std::string name = PlayerInputCtrl::KeyOf(key.empty() ? sceneObject().name : key);
    cap->sceneObject().SetActive(!name.empty());
    auto text = cap->sceneObject().GetComponentInChildren<Text>(true);
    text->text = name;
    cap->siblingIndex(transform().childCount() - 1);  // over what else lies on it
    float height = cap->sizeDelta().y;
    cap->sizeDelta({std::max(height, text->preferredSize(0).x + text->size), height});
}
