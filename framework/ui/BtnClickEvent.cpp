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
void BtnClickEvent::OnKey() {
    if (uiBtn && Canvases::IsTouchable(uiBtn->sceneObject())) uiBtn->Click();
}

}  // namespace Module
