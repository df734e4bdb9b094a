#pragma once

#include "engine/object/Callback.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

// A window on a larger content, which a finger moves.
class ScrollRect : public Component,
                   public IPrepareDrag,
                   public IBeginDrag,
                   public IDrag,
                   public IEndDrag,
                   public IWheel {
    LAMPLIT_OBJECT(ScrollRect, (Component), content, across, down, bar)

public:
    Ref<RectTransform> content;  // held by the top left, or the top edge, of this rectangle
    bool across = false, down = true;
    Ref<RectTransform> bar;  // shows how far it is; fills its own track
    Event<Vector2> moved;    // with the units from the start

    void ToStart();
    void Show(const RectTransform& part);  // goes as far as it takes to see all of it
    Vector2 scrolled() const;              // units from the start
    void scrolled(Vector2 value);

    void OnPrepareDrag(PointerEvent&) override { speed = {}; }
    void OnBeginDrag(PointerEvent&) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent&) override { held = false; }
    void OnWheel(Vector2 turned) override;
    void OnAfterFrame() override;
    void OnDisabled() override { held = false, speed = {}; }

private:
    Vector2 Furthest() const;
    void ShowBar() const;
    Vector2 speed, last;
    Vector2 pulled;  // where the finger would have it
    bool held = false;
};

}  // namespace Engine
