#pragma once

#include <array>
#include <optional>
#include <typeinfo>

#include "engine/math/Shapes.h"
#include "engine/object/Transform.h"

namespace Engine {

class Canvas;
class CanvasGroup;
class Graphic;
class Layout;
class RectMask;
class Shading;

// Where a rectangle is held by its parent; sets anchors and pivot together.
LAMPLIT_DEFINE_ENUM(Hold, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight, Fill,
                    TopEdge, BottomEdge, LeftEdge, RightEdge)

// How a rectangle is written in templates:
//   "rect": {"hold": "TopLeft", "position": [96, -48], "size": [320, 88]}
struct RectPlacement {
    LAMPLIT_DESCRIBE(RectPlacement, (), hold, anchorLow, anchorHigh, middle, position, size)
    std::optional<Hold> hold;  // turned into anchors and pivot when first needed
    Vector2 anchorLow{0.5f, 0.5f}, anchorHigh{0.5f, 0.5f}, middle{0.5f, 0.5f}, position, size{100, 100};
};

// A rectangle on a canvas, in its reference units, x right and y up. Anchors are corners in the parent, as
// parts of its size; the rectangle keeps its distance from them. `anchoredPosition` is the pivot's way from
// the anchors, `localPosition` its way from the parent's pivot: two views of one place, kept in step. On the
// canvas of the screen `position` is in pixels from the lower left.
class RectTransform final : public Transform, public RectPlacement {
    LAMPLIT_OBJECT(RectTransform, (Transform, RectPlacement))

public:
    using Transform::position;

    // The same transform, or null when it is no rectangle.
    static RectTransform* Of(Transform* transform) {
        return transform && typeid(*transform) == typeid(RectTransform)
                   ? static_cast<RectTransform*>(transform)
                   : nullptr;
    }
    // Where there must be one: a template may have forgotten its "rect".
    static RectTransform& Get(Transform& transform) {
        if (auto* rect = Of(&transform)) return *rect;
        RaiseNoRect(transform);
    }

    Vector2 anchorMin() const { return Keep(), anchorLow; }
    Vector2 anchorMax() const { return Keep(), anchorHigh; }
    void Anchors(Vector2 min, Vector2 max) { Keep(), anchorLow = min, anchorHigh = max, Arrange(); }
    void Fasten(Hold where);  // anchors and pivot by name
    Vector2 pivot() const { return Keep(), middle; }
    void pivot(Vector2 value) { Keep(), middle = value, Arrange(); }

    Vector2 anchoredPosition() const { return Keep(), RectPlacement::position; }
    void anchoredPosition(Vector2 value) { Keep(), RectPlacement::position = value, Arrange(); }
    Vector2 sizeDelta() const { return Keep(), size; }
    void sizeDelta(Vector2 value) { Keep(), size = value, Arrange(); }
    // Distances of the lower left and the upper right corner from their anchors.
    Vector2 offsetMin() const { return anchoredPosition() - size * middle; }
    Vector2 offsetMax() const { return anchoredPosition() + size * (Vector2{1, 1} - middle); }
    void offsetMin(Vector2 value) { Offsets(value, offsetMax()); }
    void offsetMax(Vector2 value) { Offsets(offsetMin(), value); }

    // In its own units, seen from its pivot.
    Rect rect() const { return Keep(), Rect{-full.x * middle.x, -full.y * middle.y, full.x, full.y}; }
    void SetSize(Vector2 full);  // whatever the anchors are
    bool ContainsScreenPoint(Vector2 pixels) const;
    Vector2 ScreenToLocal(Vector2 pixels) const;

    // Follows its anchors, and all below it with it. Called by whatever changes it.
    void Arrange();
    void OnCreated() override { Keep(); }
    // Grows with every place or size that was given: whoever lays out sees whether it is done.
    static unsigned arrangements() { return arrangedEver; }

    // The enabled components of this object that a canvas asks while it draws. They enter and leave by
    // themselves.
    struct Parts {
        Graphic* graphic = nullptr;
        Canvas* canvas = nullptr;
        CanvasGroup* group = nullptr;
        RectMask* mask = nullptr;
        std::vector<Shading*> shadings;
        std::vector<Layout*> layouts;
    } parts;

protected:
    void Moved() override;
    void ParentChanged(bool keptWorld) override;

private:
    [[noreturn]] static void RaiseNoRect(const Transform& transform);
    friend class Canvas;
    friend class Canvases;
    using RectPlacement::anchorHigh;
    using RectPlacement::anchorLow;
    using RectPlacement::hold;
    using RectPlacement::middle;
    using RectPlacement::size;

    void Keep() const {
        if (!settled) const_cast<RectTransform*>(this)->Settle();
    }
    void Settle();
    void Follow();  // clips write straight into the fields
    void Offsets(Vector2 min, Vector2 max);
    Vector2 AnchorPoint() const;  // seen from the parent's pivot
    RectTransform* above() const { return Of(parent()); }
    std::array<Vector2, 5> Written() const {
        return {anchorLow, anchorHigh, middle, RectPlacement::position, size};
    }

    Vector2 full;  // as last arranged
    std::array<Vector2, 5> arranged;
    static inline unsigned arrangedEver = 0;
    bool settled = false, arranging = false;
};

}  // namespace Engine
