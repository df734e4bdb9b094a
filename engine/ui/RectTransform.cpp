#include "engine/ui/RectTransform.h"

#include "engine/object/SceneObject.h"

namespace Engine {

const RectTransform* RectTransform::above() const { return dynamic_cast<const RectTransform*>(parent()); }

void RectTransform::Fasten(Hold where) {
    struct Corners { Vector2 low, high; };
    static const Corners corners[] = {{{0, 1}, {0, 1}}, {{0.5f, 1}, {0.5f, 1}}, {{1, 1}, {1, 1}}, {{0, 0.5f}, {0, 0.5f}}, {{0.5f, 0.5f}, {0.5f, 0.5f}},
                                      {{1, 0.5f}, {1, 0.5f}}, {{0, 0}, {0, 0}}, {{0.5f, 0}, {0.5f, 0}}, {{1, 0}, {1, 0}}, {{0, 0}, {1, 1}},
                                      {{0, 1}, {1, 1}}, {{0, 0}, {1, 0}}, {{0, 0}, {0, 1}}, {{1, 0}, {1, 1}}};
    hold.reset();
    anchorLow = corners[int(where)].low;
    anchorHigh = corners[int(where)].high;
    middle = (anchorLow + anchorHigh) * 0.5f;
    Arrange();
}

// The name that a template gave is worth as much as anchors written out.
void RectTransform::Keep() const {
    if (!hold) return;
    auto* self = const_cast<RectTransform*>(this);
    Hold where = *hold;
    Vector2 ownMiddle = middle, ownSize = size;
    self->Fasten(where);
    if (ownMiddle.x != 0.5f || ownMiddle.y != 0.5f) self->middle = ownMiddle;
    self->size = ownSize;
    if (ownSize.x == 100 && anchorLow.x != anchorHigh.x) self->size.x = 0;  // a size nobody gave means none beyond the parent's
    if (ownSize.y == 100 && anchorLow.y != anchorHigh.y) self->size.y = 0;
    self->Arrange();
}

Rect RectTransform::rect() const {
    Keep();
    return {-full.x * middle.x, -full.y * middle.y, full.x, full.y};
}

Vector2 RectTransform::AnchorPoint() const {
    const RectTransform* outer = above();
    if (!outer) return {};
    Vector2 low = outer->full * (anchorLow - outer->middle), high = outer->full * (anchorHigh - outer->middle);
    return low + (high - low) * middle;
}

void RectTransform::Arrange() {
    if (arranging) return;
    arranging = true;
    const RectTransform* outer = above();
    full = size + (outer ? outer->full * (anchorHigh - anchorLow) : Vector2{});
    if (outer) {
        Vector2 at = AnchorPoint() + position;
        localPosition({at.x, at.y, localPosition().z});
    }
    arranging = false;
    for (auto& child : sceneObject().children())
        if (auto* below = dynamic_cast<RectTransform*>(&child->transform())) below->hold ? below->Keep() : below->Arrange();
}

void RectTransform::OnCreated() {
    Keep();
    Arrange();
}

void RectTransform::Moved() {
    Transform::Moved();
    if (arranging) return;
    Vector2 from = AnchorPoint();
    position = {localPosition().x - from.x, localPosition().y - from.y};
}

void RectTransform::ParentChanged(bool keptWorld) {
    if (keptWorld) Moved();
    else Transform::Moved();
    Arrange();
}

void RectTransform::Offsets(Vector2 min, Vector2 max) {
    size = max - min;
    position = min + size * middle;
    Arrange();
}

void RectTransform::SetSize(Vector2 wanted) {
    const RectTransform* outer = above();
    sizeDelta(wanted - (outer ? outer->full * (anchorHigh - anchorLow) : Vector2{}));
}

Vector2 RectTransform::ScreenToLocal(Vector2 pixels) const {
    Vector3 p = InverseTransformPoint({pixels.x, pixels.y, Transform::position().z});
    return {p.x, p.y};
}

bool RectTransform::ContainsScreenPoint(Vector2 pixels) const { return rect().Contains(ScreenToLocal(pixels)); }

}  // namespace Engine
