#include "engine/ui/Pointer.h"

#include <map>

#include "engine/input/Input.h"
#include "engine/object/Log.h"
#include "engine/platform/Screen.h"
#include "engine/ui/Canvases.h"

namespace Engine {

static std::map<int, Pin<PointerEvent>> records;

template <class Listener>
static Ref<SceneObject> ListenerAbove(const Ref<SceneObject>& from) {
    for (SceneObject* at = from.Get(); at; at = at->parent())
        if (at->GetComponent<Listener>()) return Ref<SceneObject>(at);
    return {};
}

template <class Listener>
static void Tell(const Ref<SceneObject>& to, void (Listener::*what)(PointerEvent&), PointerEvent& event) {
    if (!to || !to->activeInHierarchy()) return;
    for (auto& component : std::vector(to->components())) {
        auto* listener = dynamic_cast<Listener*>(component.Get());
        if (listener && component->isActiveAndEnabled()) Guarded("touch", [&] { (listener->*what)(event); });
    }
}

static void Press(PointerEvent& event) {
    event.pressed = ListenerAbove<IPointerDown>(event.below);
    Tell(event.pressed, &IPointerDown::OnPointerDown, event);
    if (!event.pressed) event.pressed = ListenerAbove<IPointerClick>(event.below);
    event.dragged = ListenerAbove<IDrag>(event.below);
    Tell(event.dragged, &IPrepareDrag::OnPrepareDrag, event);
}

static void Drag(PointerEvent& event) {
    float threshold = float(Screen::height()) / 108;
    if (!event.dragging && event.dragged && (event.position - event.pressPosition).Length() > threshold) {
        event.dragging = true;
        if (event.pressed && !(event.pressed == event.dragged)) {  // a button on a list that is pulled is let go
            Tell(event.pressed, &IPointerUp::OnPointerUp, event);
            event.pressed = nullptr;
        }
        Tell(event.dragged, &IBeginDrag::OnBeginDrag, event);
    }
    if (event.dragging && event.delta.SquaredLength() > 0) Tell(event.dragged, &IDrag::OnDrag, event);
}

static void Release(PointerEvent& event) {
    Ref<SceneObject> pressed = event.pressed;
    Tell(pressed, &IPointerUp::OnPointerUp, event);
    if (pressed && ListenerAbove<IPointerClick>(event.below) == ListenerAbove<IPointerClick>(pressed))
        Tell(ListenerAbove<IPointerClick>(pressed), &IPointerClick::OnPointerClick, event);
    if (event.dragging) Tell(event.dragged, &IEndDrag::OnEndDrag, event);
}

void Pointers::Dispatch() {
    for (auto& touch : Input::touches()) {
        auto& record = records[touch.finger];
        if (touch.phase == Touch::Phase::Began) {
            record = New<PointerEvent>();
            record->finger = touch.finger;
            record->pressPosition = touch.position;
        }
        if (!record) continue;
        Pin<PointerEvent> event = record;
        event->position = touch.position;
        event->delta = touch.delta;
        auto hits = Canvases::HitTest(touch.position);
        event->below = hits.empty() ? Ref<SceneObject>() : hits[0];
        if (touch.phase == Touch::Phase::Began) Press(*event);
        else Drag(*event);
        if (touch.phase == Touch::Phase::Ended) {
            Release(*event);
            records.erase(touch.finger);
        }
    }
    if (Vector2 turned = Input::wheelTurned(); turned.SquaredLength() > 0) {
        auto hits = Canvases::HitTest(Input::pointer());
        if (auto listener = hits.empty() ? Ref<SceneObject>() : ListenerAbove<IWheel>(hits[0])) listener->GetComponent<IWheel>()->OnWheel(turned);
    }
}

void Pointers::Clear() { records.clear(); }

void Pointers::Click(SceneObject& object) {
    auto event = New<PointerEvent>();
    event->position = event->pressPosition = Canvases::CenterOf(object);
    event->below = event->pressed = Ref<SceneObject>(object);
    Tell(event->pressed, &IPointerClick::OnPointerClick, *event);
}

}  // namespace Engine
