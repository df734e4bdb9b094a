#include "engine/ui/Pointer.h"

#include <map>

#include "engine/input/Input.h"
#include "engine/object/Log.h"
#include "engine/platform/Screen.h"
#include "engine/ui/Canvases.h"

namespace Engine {

static std::map<int, Pin<PointerEvent>> records;
static std::map<int, Ref<SceneObject>> aims;   // of the fingers that are about to press
static std::vector<Pin<PointerEvent>> lifted;  // in this frame, whose steps may still look at them
static bool pressesAgain = false;

template <class Listener>
static Ref<SceneObject> ListenerAbove(const Ref<SceneObject>& from) {
    for (SceneObject* at = from.Get(); at; at = at->parent())
        for (auto& component : at->components())
            if (component->isActiveAndEnabled() && !component->IsDestroyed() &&
                dynamic_cast<Listener*>(component.Get()))
                return Ref<SceneObject>(at);
    return {};
}

template <class Listener, class Argument>
static void Tell(const Ref<SceneObject>& to, void (Listener::*what)(Argument), Argument event) {
    if (!to) return;
    for (auto& component : std::vector(to->components())) {
        auto* listener = dynamic_cast<Listener*>(component.Get());
        if (listener && component->isActiveAndEnabled() && !component->IsDestroyed())
            Guarded("touch", [&] { (listener->*what)(event); });
    }
}

static void MoveTo(PointerEvent& event, Vector2 place, Vector2 delta) {
    event.position = place;
    event.delta = delta;
    auto hits = Canvases::HitTest(place);
    if (event.aim) std::erase_if(hits, [&](auto& hit) { return !hit->IsPartOf(*event.aim); });
    event.below = hits.empty() ? Ref<SceneObject>() : hits[0];
}

static void Press(PointerEvent& event) {
    event.pressed = ListenerAbove<IPointerDown>(event.below);
    if (!event.pressed) event.pressed = ListenerAbove<IPointerClick>(event.below);
    event.dragged = ListenerAbove<IDrag>(event.below);
    Tell<IPointerDown, PointerEvent&>(event.pressed, &IPointerDown::OnPointerDown, event);
    Tell<IPrepareDrag, PointerEvent&>(event.dragged, &IPrepareDrag::OnPrepareDrag, event);
}

static void Drag(PointerEvent& event) {
    float threshold = float(Screen::height()) / 108;
    if (!event.dragging && event.dragged && (event.position - event.pressPosition).Length() > threshold) {
        event.dragging = true;
        // A button on a list that is pulled is let go.
        if (event.pressed && !(event.pressed == event.dragged)) {
            Tell<IPointerUp, PointerEvent&>(event.pressed, &IPointerUp::OnPointerUp, event);
            event.pressed = nullptr;
        }
        Tell<IBeginDrag, PointerEvent&>(event.dragged, &IBeginDrag::OnBeginDrag, event);
    }
    if (event.dragging && event.delta.SquaredLength() > 0)
        Tell<IDrag, PointerEvent&>(event.dragged, &IDrag::OnDrag, event);
}

static void Release(PointerEvent& event) {
    Tell<IPointerUp, PointerEvent&>(event.pressed, &IPointerUp::OnPointerUp, event);
    if (event.pressed && event.pressed == ListenerAbove<IPointerClick>(event.below))
        Tell<IPointerClick, PointerEvent&>(event.pressed, &IPointerClick::OnPointerClick, event);
    if (event.dragging) Tell<IEndDrag, PointerEvent&>(event.dragged, &IEndDrag::OnEndDrag, event);
}

void Pointers::PressAgain() {
    pressesAgain = true;
}

void Pointers::Dispatch() {
    lifted.clear();
    if (std::exchange(pressesAgain, false))
        for (auto& [finger, event] : std::map(records)) {
            if (event->pressed || event->dragged) continue;
            event->pressPosition = event->position;
            MoveTo(*event, event->position, {});
            Press(*event);
        }
    for (auto& touch : std::vector(Input::touches())) {
        bool begins = touch.phase == Touch::Phase::Began;
        if (begins) records[touch.finger] = New<PointerEvent>();
        auto found = records.find(touch.finger);
        if (found == records.end()) continue;  // it was down before the canvases were cleared
        Pin<PointerEvent> event = found->second;
        if (begins) {
            event->finger = touch.finger;
            if (auto aim = aims.extract(touch.finger)) event->aim = aim.mapped();
            event->pressPosition = touch.position - touch.delta;
            MoveTo(*event, event->pressPosition, {});
            Press(*event);
        }
        if (!begins || touch.delta.SquaredLength() > 0) {
            MoveTo(*event, touch.position, touch.delta);
            Drag(*event);
        }
        if (touch.phase == Touch::Phase::Ended) {
            Release(*event);
            records.erase(touch.finger);
            lifted.push_back(event);
        }
    }
    if (Vector2 turned = Input::wheelTurned(); turned.SquaredLength() > 0) {
        auto hits = Canvases::HitTest(Input::pointer());
        if (!hits.empty()) Tell<IWheel, Vector2>(ListenerAbove<IWheel>(hits[0]), &IWheel::OnWheel, turned);
    }
}

void Pointers::Clear() {
    records.clear();
    aims.clear();
    lifted.clear();
    pressesAgain = false;
}

void Pointers::Aim(int finger, SceneObject& at) {
    aims[finger] = Ref<SceneObject>(at);
}

bool Pointers::CanDrag(Vector2 place) {
    auto hits = Canvases::HitTest(place);
    return !hits.empty() && ListenerAbove<IDrag>(hits[0]);
}

void Pointers::Click(SceneObject& object) {
    auto event = New<PointerEvent>();
    event->position = event->pressPosition = Canvases::CenterOf(object);
    event->below = event->pressed = Ref<SceneObject>(object);
    Tell<IPointerClick, PointerEvent&>(event->pressed, &IPointerClick::OnPointerClick, *event);
}

}  // namespace Engine
