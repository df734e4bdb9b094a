#include "engine/ui/RectTransform.h"

#include <cmath>
#include <cstring>

#include "engine/object/SceneObject.h"

namespace Engine {

void RectTransform::RaiseNoRect(const Transform& transform) {
    throw std::runtime_error(transform.sceneObject().Path() + " needs a \"rect\"");
}

void RectTransform::Fasten(Hold where) {
    struct Corners {
        Vector2 low, high;
    };
    // clang-format off
    static const Corners corners[] = {
        {{0, 1}, {0, 1}},       {{0.5f, 1}, {0.5f, 1}},       {{1, 1}, {1, 1}},
        {{0, 0.5f}, {0, 0.5f}}, {{0.5f, 0.5f}, {0.5f, 0.5f}}, {{1, 0.5f}, {1, 0.5f}},
        {{0, 0}, {0, 0}},       {{0.5f, 0}, {0.5f, 0}},       {{1, 0}, {1, 0}},
        {{0, 0}, {1, 1}}, {{0, 1}, {1, 1}}, {{0, 0}, {1, 0}}, {{0, 0}, {0, 1}}, {{1, 0}, {1, 1}}};
    // clang-format on
    Keep();
    anchorLow = corners[int(where)].low;
    anchorHigh = corners[int(where)].high;
    middle = (anchorLow + anchorHigh) * 0.5f;
    Arrange();
}

void RectTransform::Settle() {
    settled = true;
    if (RectTransform* outer = above()) outer->Keep();
    if (hold) {
        Vector2 ownMiddle = middle;
        Fasten(*std::exchange(hold, std::nullopt));
        if (ownMiddle.x != 0.5f || ownMiddle.y != 0.5f) middle = ownMiddle;
        // A size that nobody gave means none beyond the parent's.
        if (size.x == 100 && anchorLow.x != anchorHigh.x) size.x = 0;
        if (size.y == 100 && anchorLow.y != anchorHigh.y) size.y = 0;
    }
    Arrange();
}

Vector2 RectTransform::AnchorPoint() const {
    const RectTransform* outer = above();
    if (!outer) return {};
    Vector2 low = outer->full * (anchorLow - outer->middle),
            high = outer->full * (anchorHigh - outer->middle);
    return low + (high - low) * middle;
}

void RectTransform::Arrange() {
    if (arranging) return;
    arranging = true;
    const RectTransform* outer = above();
    Vector2 before = full, pivotBefore = arranged[2];
    full = size + (outer ? outer->full * (anchorHigh - anchorLow) : Vector2{});
    arranged = Written();
    Vector2 at = AnchorPoint() + RectPlacement::position;
    if (const Vector3& now = localPosition(); now.x != at.x || now.y != at.y)
        localPosition({at.x, at.y, now.z}), arrangedEver++;
    arranging = false;
    if (full.x == before.x && full.y == before.y && middle.x == pivotBefore.x && middle.y == pivotBefore.y)
        return;
    arrangedEver++;
    for (auto& child : sceneObject().children())
        if (auto* below = Of(&child->transform())) below->settled ? below->Arrange() : below->Settle();
}

void RectTransform::Follow() {
    Keep();
    auto now = Written();
    if (std::memcmp(&now, &arranged, sizeof now)) Arrange();
}

void RectTransform::Moved() {
    Transform::Moved();
    if (arranging || !settled) return;
    Vector2 from = AnchorPoint(), &position = RectPlacement::position;
    const Vector3& now = localPosition();
    if (from.x + position.x == now.x && from.y + position.y == now.y) return;  // it turned or grew
    position = {now.x - from.x, now.y - from.y};
    arranged[3] = position;
}

void RectTransform::ParentChanged(bool keptWorld) {
    if (keptWorld)
        Moved();
    else
        Transform::Moved();
    if (settled) Arrange();
}

void RectTransform::Offsets(Vector2 min, Vector2 max) {
    size = max - min;
    RectPlacement::position = min + size * middle;
    Arrange();
}

void RectTransform::SetSize(Vector2 wanted) {
    Keep();
    const RectTransform* outer = above();
    sizeDelta(wanted - (outer ? outer->full * (anchorHigh - anchorLow) : Vector2{}));
}

Vector2 RectTransform::ScreenToLocal(Vector2 pixels) const {
    Vector3 p = localToWorld().Inverse().Point({pixels.x, pixels.y, localToWorld().m[2][3]});
    return {p.x, p.y};
}

bool RectTransform::ContainsScreenPoint(Vector2 pixels) const {
    auto& m = localToWorld().m;
    bool seen = std::abs(m[0][0] * m[1][1] - m[0][1] * m[1][0]) > 1e-8f;  // scaled to nothing it is nowhere
    return seen && rect().Contains(ScreenToLocal(pixels));
}

}  // namespace Engine
