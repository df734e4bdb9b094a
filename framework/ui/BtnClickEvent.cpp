#include "framework/ui/BtnClickEvent.h"

#include "engine/time/Time.h"
#include "engine/ui/Canvases.h"

namespace Module {

void BtnClickEvent::OnEnabled() {
    shown = Time::unscaledSinceStart();
    if (uiBtn) AboveUI::registerKey(key, type == EventType::KeyDown, {this, &BtnClickEvent::OnKey});
}

void BtnClickEvent::OnDisabled() {
    if (uiBtn) AboveUI::unRegisterKey(key, type == EventType::KeyDown, {this, &BtnClickEvent::OnKey});
}

void BtnClickEvent::Press(UIBtnBase& button, const Component& one, const Component& page, double shown) {
    constexpr double hurry = 0.5, longestWait = 2;  // for a page, on a slow machine
    static Ref<const Component> last, lastPage;
    static double pressed = -longestWait;
    double now = Time::unscaledSinceStart();
    if (pressed > now) pressed = -longestWait;  // in another run
    auto isSoonAfter = [=](double moment) { return now >= moment && now < moment + hurry; };
    Ref<const Component> here(one), onPage(page);
    bool isAnswer = !(lastPage == onPage) && shown < pressed + longestWait;
    bool isMeant = (last == here || !isSoonAfter(pressed)) && !(isAnswer && isSoonAfter(shown));
    if (!button.atPress && !isMeant) return;
    last = here, lastPage = onPage, pressed = now;
    button.OnClickAction();
}

// What another screen covers is not for a key either.
void BtnClickEvent::OnKey() {
    if (!uiBtn || !Canvases::IsTouchable(uiBtn->sceneObject())) return;
    const Component* page = uiBtn->window.Get();
    Press(*uiBtn, *uiBtn, page ? *page : *uiBtn, shown);
}

}  // namespace Module
