#include "framework/ui/BtnClickEvent.h"

#include "engine/time/Time.h"
#include "engine/ui/Canvases.h"

namespace Module {

void BtnClickEvent::OnEnabled() {
    if (uiBtn) AboveUI::registerKey(key, type == EventType::KeyDown, {this, &BtnClickEvent::OnKey});
}

void BtnClickEvent::OnDisabled() {
    if (uiBtn) AboveUI::unRegisterKey(key, type == EventType::KeyDown, {this, &BtnClickEvent::OnKey});
}

// What another screen covers is not for a key either. Nor is a press that has hit another button already: who
// closes a card in a hurry pays for nothing below it. But what acts at the press must not wait.
void BtnClickEvent::OnKey() {
    constexpr double hurry = 0.5;
    static Ref<UIBtnBase> last;
    static double pressed = -hurry;
    if (!uiBtn || !Canvases::IsTouchable(uiBtn->sceneObject())) return;
    double now = Time::unscaledSinceStart();
    if (!uiBtn->atPress && !(last == uiBtn) && now >= pressed && now < pressed + hurry) return;
    last = uiBtn, pressed = now;
    uiBtn->OnClickAction();
}

}  // namespace Module
