#include "game/screens/DynamicJoystick.h"

void DynamicJoystick::Show(bool held) {
    backGround->sceneObject().SetActive(held);
    if (rest) rest->SetActive(!held);
    handle->anchoredPosition({});
}

void DynamicJoystick::OnPointerDown(PointerEvent& event) {
    Show(true);
    backGround->position({event.position.x, event.position.y, 0});
    UIScrollBase::OnPointerDown(event);
}

void DynamicJoystick::OnDrag(PointerEvent& event) {
    Vector2 way = backGround->ScreenToLocal(event.position);
    if (way.Length() > maxRadius) way = way / way.Length() * maxRadius;
    handle->anchoredPosition(way);
}

void DynamicJoystick::OnEndDrag(PointerEvent& event) {
    backGround->anchoredPosition({defaultJoyStickAnchoredPos.x, defaultJoyStickAnchoredPos.y});
    UIScrollBase::OnEndDrag(event);
}

void DynamicJoystick::OnPointerUp(PointerEvent& event) {
    UIScrollBase::OnPointerUp(event);
    Show(false);
}

void DynamicJoystick::OnDisabled() {
    UIScrollBase::OnDisabled();
    if (backGround) Show(false);  // else the whole screen goes
}
