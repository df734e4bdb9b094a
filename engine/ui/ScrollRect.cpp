#include "engine/ui/ScrollRect.h"

#include <cmath>

#include "engine/math/Scalar.h"
#include "engine/object/SceneObject.h"
#include "engine/time/Time.h"

namespace Engine {

Vector2 ScrollRect::Furthest() const {
    Rect window = RectTransform::Get(transform()).rect(), inner = content->rect();
    return {across ? std::max(0.0f, inner.width - window.width) : 0,
            down ? std::max(0.0f, inner.height - window.height) : 0};
}

Vector2 ScrollRect::scrolled() const {
    return content ? Vector2{-content->anchoredPosition().x, content->anchoredPosition().y} : Vector2{};
}

void ScrollRect::scrolled(Vector2 value) {
    if (!content) return;
    Vector2 now = content->anchoredPosition(), next{across ? -value.x : now.x, down ? value.y : now.y};
    if (next.x == now.x && next.y == now.y) return;
    content->anchoredPosition(next);
    moved(scrolled());
}

void ScrollRect::ToStart() {
    speed = {};
    scrolled({0, 0});
}

void ScrollRect::Show(const RectTransform& part) {
    auto& window = RectTransform::Get(transform());
    Rect room = window.rect(), own = part.rect();
    auto corner = [&](Vector2 at) {
        Vector3 seen = window.InverseTransformPoint(part.TransformPoint({at.x, at.y, 0}));
        return Vector2{seen.x, seen.y};
    };
    constexpr float edge = 12;
    Vector2 low = corner(own.Min()) - Vector2{edge, edge}, high = corner(own.Max()) + Vector2{edge, edge};
    Vector2 end = Furthest(), next = scrolled();
    next.x += std::max(0.0f, high.x - room.Max().x) - std::max(0.0f, room.x - low.x);
    next.y += std::max(0.0f, room.y - low.y) - std::max(0.0f, high.y - room.Max().y);
    speed = {};
    scrolled({std::clamp(next.x, 0.0f, end.x), std::clamp(next.y, 0.0f, end.y)});
}

void ScrollRect::OnBeginDrag(PointerEvent&) {
    held = true;
    pulled = scrolled();
}

void ScrollRect::OnDrag(PointerEvent& event) {
    if (!content) return;
    pulled += Vector2{-event.delta.x, event.delta.y} / transform().lossyScale().x;
    // Beyond an end it follows more and more slowly, and never by more than the window.
    auto resist = [](float at, float far, float window) {
        float end = std::clamp(at, 0.0f, far), over = at - end;
        return over == 0 ? at : end + over * window / (window + 2 * std::abs(over));
    };
    Vector2 end = Furthest(), window = RectTransform::Get(transform()).rect().Size();
    scrolled({resist(pulled.x, end.x, window.x), resist(pulled.y, end.y, window.y)});
}

void ScrollRect::OnWheel(Vector2 turned) {
    if (!content) return;
    speed = {};
    Vector2 end = Furthest(), next = scrolled() - turned * 80;
    scrolled({std::clamp(next.x, 0.0f, end.x), std::clamp(next.y, 0.0f, end.y)});
}

void ScrollRect::OnAfterFrame() {
    if (!content) return;
    float seconds = std::max(Time::unscaledDeltaTime(), 0.0001f);
    Vector2 now = scrolled(), end = Furthest();
    if (held) {  // a finger that rests before it lifts leaves no speed
        speed = Vector2::Lerp(speed, (now - last) / seconds, std::min(1.0f, seconds * 15));
    } else {
        auto settle = [&](float at, float far, float& way) {
            float goal = std::clamp(at, 0.0f, far);
            if (goal != at) {
                way = 0;
                float next = Lerp(goal, at, std::pow(0.00002f, seconds));
                return std::abs(next - goal) < 0.3f ? goal : next;
            }
            way = std::abs(way) < 8 ? 0 : way * std::pow(0.05f, seconds);
            return at + way * seconds;
        };
        scrolled({settle(now.x, end.x, speed.x), settle(now.y, end.y, speed.y)});
    }
    last = scrolled();
    if (bar) ShowBar();
}

void ScrollRect::ShowBar() const {
    float all = content->rect().height, seen = RectTransform::Get(transform()).rect().height,
          far = Furthest().y;
    float part = all > 0 ? std::min(1.0f, seen / all) : 1,
          from = far > 0 ? Clamp01(scrolled().y / far) * (1 - part) : 0;
    bar->Anchors({0, 1 - from - part}, {1, 1 - from});
    bar->sceneObject().SetActive(part < 0.999f);
}

}  // namespace Engine
