#include "game/screens/battle/DynamicJoystick.h"

#include <algorithm>

void DynamicJoystick::Show(bool held) {
    backGround->sceneObject().SetActive(held);
    if (rest) rest->SetActive(!held);
    handle->anchoredPosition({});
}

void DynamicJoystick::Rest(Vector2 place, float scale) {
    defaultJoyStickAnchoredPos = {place.x, place.y, 0};
    for (auto* ring : {&RectTransform::Get(rest->transform()), &*backGround}) {
        ring->anchoredPosition(place);
        ring->localScale(Vector3::one * scale);
    }
}

Vector2 DynamicJoystick::deflection() const {
    Vector2 way = handle->anchoredPosition() / maxRadius;
    if (way.SquaredLength() <= 0.001f) return {};
    return {std::clamp(way.x * 2, -1.0f, 1.0f), std::clamp(way.y * 2, -1.0f, 1.0f)};
}

void DynamicJoystick::OnPointerDown(PointerEvent& event) {
    if (Follow(event)) {
        backGround->position({event.position.x, event.position.y, 0});
        Show(true);
    }
    onDragPrepare(event.position);
}

// A thumb that only rests moves nobody: the frames are told from the first movement on.
void DynamicJoystick::OnDrag(PointerEvent& event) {
    if (!Follows(event)) return;
    isDrag = true;
    Vector2 way = backGround->ScreenToLocal(event.position);
    if (way.Length() > maxRadius) way = way / way.Length() * maxRadius;
    handle->anchoredPosition(way);
}

void DynamicJoystick::OnEndDrag(PointerEvent& event) {
    if (!Follows(event)) return;
    backGround->anchoredPosition({defaultJoyStickAnchoredPos.x, defaultJoyStickAnchoredPos.y});
    UIScrollBase::OnEndDrag(event);
}

void DynamicJoystick::OnPointerUp(PointerEvent& event) {
    UIScrollBase::OnPointerUp(event);
    if (Follows(event) || !isHeld()) Show(false);  // the second: it was stopped under the finger
}

void DynamicJoystick::OnDisabled() {
    UIScrollBase::OnDisabled();
    if (backGround) Show(false);  // else the whole screen goes
}

void DynamicJoystick::OnApplicationPause(bool paused) {
    UIScrollBase::OnApplicationPause(paused);
    if (paused) Show(false);  // nobody hears of the finger any more
}
