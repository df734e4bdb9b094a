#include "framework/ui/BtnClickEvent.h"

#include "engine/ui/Canvases.h"

namespace Module {

void BtnClickEvent::OnEnabled() {
    if (uiBtn) AboveUI::registerKey(key, type == EventType::KeyDown, {this, &BtnClickEvent::OnKey});
}

void BtnClickEvent::OnDisabled() {
    if (uiBtn) AboveUI::unRegisterKey(key, type == EventType::KeyDown, {this, &BtnClickEvent::OnKey});
}

// What another screen covers is not for a key either.
static bool IsCovered(const SceneObject& control) {
    auto hits = Canvases::HitTest(Canvases::CenterOf(control));
    auto* top = hits.empty() ? nullptr : hits[0].Get();
    while (top && top != &control) top = top->parent();
    return !top;
}

void BtnClickEvent::OnKey() {
    if (uiBtn && !IsCovered(uiBtn->sceneObject())) uiBtn->Click();
}

}  // namespace Module
