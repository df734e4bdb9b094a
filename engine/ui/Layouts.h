#pragma once

#include "engine/ui/RectTransform.h"

namespace Engine {

// Gives places or sizes, each frame or at once. Switched off, it leaves everything as it is.
class Layout : public Component {
    LAMPLIT_OBJECT(Layout, (Component))

public:
    virtual void Rebuild() = 0;
    void OnEnabled() override;
    void OnDisabled() override;

    // Everything at and below this object, the innermost first: a list can only fit what has its size.
    static void Rebuild(SceneObject& object);
};

LAMPLIT_DEFINE_ENUM(Flow, Across, Down, Grid)

// Places the active children one after another.
class LayoutGroup : public Layout {
    LAMPLIT_OBJECT(LayoutGroup, (Layout), flow, spacing, padding, cell, columns, alignment, fits, fills,
                   stretches)

public:
    Flow flow = Flow::Down;
    Vector2 spacing;
    Vector4 padding;          // left, right, top, bottom
    Vector2 cell{140, 140};   // of a grid
    int columns = 0;          // of a grid; 0: as many as fit
    Vector2 alignment{0, 1};  // of the whole, 0 left or bottom to 1 right or top
    bool fits = false;        // takes the size of its children in the direction of its flow
    bool fills = false;       // then it is never smaller than its parent
    bool stretches = false;   // children take its size across the flow

    using Layout::Rebuild;
    void Rebuild() override;

private:
    struct Item {
        RectTransform* rect;
        Vector2 size, at;  // from the corner of the first one
    };
    Vector2 Inner(const Rect& room) const;  // without the padding
    int ItemsInARow(float width) const;
    Vector2 Collect(Vector2 room);  // lays them out on paper; gives the size of the whole
    void Place(const Item& item, Vector2 corner, Vector2 content) const;

    std::vector<Item> items;
};

// Takes the size that the picture or text on the same object wants.
class FitContent : public Layout {
    LAMPLIT_OBJECT(FitContent, (Layout), across, down, extra, longest)

public:
    bool across = false, down = true;
    Vector2 extra;      // beyond the content
    float longest = 0;  // widest that it may grow across; 0: any

    using Layout::Rebuild;
    void Rebuild() override;
};

}  // namespace Engine
