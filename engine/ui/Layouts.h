#pragma once

#include "engine/ui/Pointer.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

enum class Flow { Across, Down, Grid };
LAMPLIT_ENUM(Flow, Across, Down, Grid)

// Places the active children one after another. Switched off, it leaves them where they are.
class LayoutGroup : public Component {
    LAMPLIT_OBJECT(LayoutGroup, (Component), flow, spacing, padding, cell, columns, alignment, fits, stretches)

public:
    Flow flow = Flow::Down;
    Vector2 spacing;
    Vector4 padding;        // left, right, top, bottom
    Vector2 cell{140, 140};  // of a grid
    int columns = 0;         // of a grid; 0: as many as fit
    Vector2 alignment{0, 1}; // of the whole, 0 left or bottom to 1 right or top
    bool fits = false;       // takes the size of its children in the direction of its flow
    bool stretches = false;  // children take its size across the flow

    void Rebuild();  // at once
    Vector2 contentSize() const { return content; }

private:
    Vector2 content;
};

// Takes the size that the picture or text on the same object wants.
class FitContent : public Component {
    LAMPLIT_OBJECT(FitContent, (Component), across, down, extra, longest)

public:
    bool across = false, down = true;
    Vector2 extra;      // beyond the content
    float longest = 0;  // widest that it may grow across; 0: any
    void Rebuild();
};

// A window on a larger content, which a finger moves.
class ScrollRect : public Component, public IPrepareDrag, public IBeginDrag, public IDrag, public IEndDrag, public IWheel {
    LAMPLIT_OBJECT(ScrollRect, (Component), content, across, down, bar)

public:
    Ref<RectTransform> content;  // held by the top left of this rectangle
    bool across = false, down = true;
    Ref<RectTransform> bar;      // shows how far it is; fills its own track

    void ToStart();
    Vector2 scrolled() const;  // units from the start
    void scrolled(Vector2 value);

    void OnPrepareDrag(PointerEvent&) override { speed = {}; }
    void OnBeginDrag(PointerEvent&) override { held = true; }
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent&) override { held = false; }
    void OnWheel(Vector2 turned) override;
    void OnAfterFrame() override;

private:
    Vector2 Furthest() const;
    Vector2 speed;
    bool held = false;
};

}  // namespace Engine
