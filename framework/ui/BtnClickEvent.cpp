#include "framework/ui/BtnClickEvent.h"

#include "engine/time/Time.h"
#include "engine/ui/Canvases.h"
#include "framework/ui/KeyPress.h"

namespace Module {

void BtnClickEvent::OnEnabled() {
    shown = Time::unscaledSinceStart();
    if (uiBtn) AboveUI::registerKey(key, type == EventType::KeyDown, {this, &BtnClickEvent::OnKey});
}

void BtnClickEvent::OnDisabled() {
    if (uiBtn) AboveUI::unRegisterKey(key, type == EventType::KeyDown, {this, &BtnClickEvent::OnKey});
}

// What another screen covers is not for a key either.
void BtnClickEvent::OnKey() {
    if (!uiBtn || !Canvases::IsTouchable(uiBtn->sceneObject())) return;
    KeyPress::On(*uiBtn, shown);
}

}  // namespace Module
