/*
 * Turns the engine button's events into those of the game's screens. OnCreated hooks Clicked to
 * the engine's click and OnChildStart to the window's loading; a press sets pointed, OnFrame then
 * reports the time held, and Release ends it. Subclasses join in through the OnChild methods and
 * DefaultListener.
 */
#include "framework/ui/UIBtnBase.h"

#include "framework/core/run/GameDebug.h"
#include "framework/core/time/TimeHelper.h"

namespace Module {

void UIBtnBase::OnCreated() {
    // A button that is not admitted gets no window and no click handler, and OnChildAwake is not
    // called.
    if (!_config.Admit(*this)) return;
    if (look == Look::None) GameDebug::LogWarn("按钮过渡为none: ", sceneObject().Path());
    window = sceneObject().GetComponentInParent<UIViewBase>();
    clicked.Add({this, &UIBtnBase::Clicked});
    if (window) window->OnWinInitComplete.Add({this, &UIBtnBase::OnChildStart});
    OnChildAwake();
}

void UIBtnBase::Clicked() {
    for (auto& other : rejectBtn)
        if (other && other->pointed) return;
    DefaultListener();
    click();
    // Counted after the listeners, so a listener that reads clickCount() during the first click
    // gets 0.
    clicks++;
    _config.Tell(sceneObject().name);
    _config.Sound();
}

void UIBtnBase::OnClickAction() {
    if (sceneObject().activeInHierarchy() && interactable) Click();
}

bool UIBtnBase::IsHere() {
    if (!_config.isAllowed()) sceneObject().SetActive(false);
    return _config.isAllowed();
}

void UIBtnBase::OnPointerDown(PointerEvent& event) {
    Button::OnPointerDown(event);
    // The engine's button decides first; a press that it refuses starts no hold.
    if (!isPressed()) return;
    pointed = true;
    m_pointTime = 0;
    onPointDown(ButtonTriggerType::Point);
}

void UIBtnBase::OnPointerUp(PointerEvent& event) {
    Button::OnPointerUp(event);
    Release(ButtonTriggerType::Point);
}

void UIBtnBase::Release(ButtonTriggerType how) {
    pointed = false;
    m_pointTime = 0;
    onPointUp(how);
}

void UIBtnBase::OnFrame() {
    if (pointed) {
        m_pointTime += TimeHelper::unscaledDeltaTimeIgnorePause();
        onPointing(m_pointTime);
    }
    OnChildUpdate();
}

void UIBtnBase::OnDisabled() {
    Button::OnDisabled();
    // A button disabled while held gets no pointer-up of its own, so the hold ends here. Listeners
    // are told Disable even if nothing was held.
    Release(ButtonTriggerType::Disable);
}

void UIBtnBase::OnDestroyed() {
    clicked.Clear();
    click.Clear();
    onPointDown.Clear();
    onPointUp.Clear();
    onPointing.Clear();
    OnChildDestroy();
}

}  // namespace Module
