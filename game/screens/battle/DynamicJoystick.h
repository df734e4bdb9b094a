#pragma once

#include "engine/ui/RectTransform.h"
#include "framework/ui/UIScrollBase.h"
#include "game/flow/BattleTypes.h"

// The stick under a thumb: its ring appears where the finger comes down, its knob follows the finger.
class DynamicJoystick : public UIScrollBase {
    LAMPLIT_OBJECT(DynamicJoystick, (UIScrollBase), backGround, handle, rest, maxRadius,
                   defaultJoyStickAnchoredPos)

public:
    Ref<RectTransform> backGround, handle;
    Ref<SceneObject> rest;  // shown while no finger is down
    float maxRadius = 100;  // of the knob's way
    Vector3 defaultJoyStickAnchoredPos{266, 194, 0};

    // Where it is pushed, each part from -1 to 1: half of the knob's way is full speed.
    Vector2 deflection() const;
    void Rest(Vector2 place, float scale);  // there, in this size

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnDisabled() override;
    void OnApplicationPause(bool paused) override;

private:
    void Show(bool held);
};
