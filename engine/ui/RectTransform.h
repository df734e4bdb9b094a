#pragma once

#include <optional>

#include "engine/math/Shapes.h"
#include "engine/object/Transform.h"

namespace Engine {

// Where a rectangle is held by its parent; sets anchors and pivot together.
enum class Hold { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight, Fill, TopEdge, BottomEdge, LeftEdge, RightEdge };
LAMPLIT_ENUM(Hold, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight, Fill, TopEdge, BottomEdge, LeftEdge, RightEdge)

// A rectangle on a canvas, in its reference units, x right and y up. Anchors are corners in the parent, as parts of its
// size; the rectangle keeps its distance from them. `anchoredPosition` is the pivot's way from the anchors,
// `localPosition` its way from the parent's pivot: two views of one place, kept in step. On the canvas of the screen
// `position` is in pixels from the lower left.
// In templates: "rect": {"hold": "TopLeft", "position": [96, -48], "size": [320, 88]}
class RectTransform : public Transform {
    LAMPLIT_OBJECT(RectTransform, (Transform), hold, anchorLow, anchorHigh, middle, position, size)

public:
    Vector2 anchorMin() const { return anchorLow; }
    Vector2 anchorMax() const { return anchorHigh; }
    void Anchors(Vector2 min, Vector2 max) { Keep(), anchorLow = min, anchorHigh = max, Arrange(); }
    void Fasten(Hold where);  // anchors and pivot by name
    Vector2 pivot() const { return Keep(), middle; }
    void pivot(Vector2 value) { Keep(), middle = value, Arrange(); }

    Vector2 anchoredPosition() const { return Keep(), position; }
    void anchoredPosition(Vector2 value) { Keep(), position = value, Arrange(); }
    Vector2 sizeDelta() const { return Keep(), size; }
    void sizeDelta(Vector2 value) { Keep(), size = value, Arrange(); }
    // Distances of the lower left and the upper right corner from their anchors.
    Vector2 offsetMin() const { return anchoredPosition() - size * middle; }
    Vector2 offsetMax() const { return anchoredPosition() + size * (Vector2{1, 1} - middle); }
    void offsetMin(Vector2 value) { Offsets(value, offsetMax()); }
    void offsetMax(Vector2 value) { Offsets(offsetMin(), value); }

    // In its own units, seen from its pivot.
    Rect rect() const;
    void SetSize(Vector2 full);  // whatever the anchors are
    bool ContainsScreenPoint(Vector2 pixels) const;
    Vector2 ScreenToLocal(Vector2 pixels) const;

    // Follows its anchors, and all below it with it. Called by whatever changes; a canvas does so for all.
    void Arrange();
    void OnCreated() override;

protected:
    void Moved() override;
    void ParentChanged(bool keptWorld) override;

private:
    friend class Canvas;
    void Keep() const;
    void Offsets(Vector2 min, Vector2 max);
    Vector2 AnchorPoint() const;  // seen from the parent's pivot
    const RectTransform* above() const;

    std::optional<Hold> hold;  // as authored; turned into anchors when first needed
    Vector2 anchorLow{0.5f, 0.5f}, anchorHigh{0.5f, 0.5f}, middle{0.5f, 0.5f}, position, size{100, 100};
    Vector2 full;  // as last arranged
    bool arranging = false;
};

}  // namespace Engine
