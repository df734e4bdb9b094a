#pragma once

#include "engine/object/SceneObject.h"

namespace Engine {

// One finger's way from its touch to its lifting. The same record goes to everyone who hears of it, keeps the
// finger's current place, and can be kept and compared with Ref; it ends one frame after the finger.
class PointerEvent : public Object {
public:
    int finger = 0;
    Vector2 position, pressPosition, delta;  // pixels, from the lower left
    bool dragging = false;
    Ref<SceneObject> pressed;  // who took the press
    Ref<SceneObject> dragged;  // who is dragged
    Ref<SceneObject> below;    // what lies on top under the finger now
    Ref<SceneObject> aim;      // where there is one, the finger meets nothing else
};

// What a component may hear of fingers while it is enabled. An event goes to the element under the finger, or
// to the first above it in the hierarchy that listens.
// clang-format off
struct IPointerDown { virtual ~IPointerDown() = default; virtual void OnPointerDown(PointerEvent& event) = 0; };
struct IPointerUp { virtual ~IPointerUp() = default; virtual void OnPointerUp(PointerEvent& event) = 0; };
struct IPointerClick { virtual ~IPointerClick() = default; virtual void OnPointerClick(PointerEvent& event) = 0; };
struct IPrepareDrag { virtual ~IPrepareDrag() = default; virtual void OnPrepareDrag(PointerEvent& event) = 0; };  // at the press
struct IBeginDrag { virtual ~IBeginDrag() = default; virtual void OnBeginDrag(PointerEvent& event) = 0; };        // beyond a threshold
struct IDrag { virtual ~IDrag() = default; virtual void OnDrag(PointerEvent& event) = 0; };
struct IEndDrag { virtual ~IEndDrag() = default; virtual void OnEndDrag(PointerEvent& event) = 0; };  // after OnPointerUp, in the same frame
struct IWheel { virtual ~IWheel() = default; virtual void OnWheel(Vector2 turned) = 0; };
// clang-format on

class Pointers {
public:
    static void Dispatch();  // by the frame
    static void Clear();
    // Fingers that lie where nothing took them begin anew with the next frame: something takes touches again.
    static void PressAgain();
    // Whether what lies there follows a finger: a map, a list, a figure.
    static bool CanDrag(Vector2 place);
    // From its press to its lifting this finger meets only this element, whatever lies over it.
    static void Aim(int finger, SceneObject& at);
    // A tap in code, exactly as a finger's.
    static void Click(SceneObject& object);
};

}  // namespace Engine
