#include "engine/ui/Layouts.h"

#include <cmath>

#include "engine/math/Scalar.h"
#include "engine/object/SceneObject.h"
#include "engine/time/Time.h"
#include "engine/ui/Graphic.h"

namespace Engine {

void LayoutGroup::Rebuild() {
    auto& own = static_cast<RectTransform&>(transform());
    std::vector<RectTransform*> items;
    for (auto& child : sceneObject().children())
        if (auto* rect = dynamic_cast<RectTransform*>(&child->transform()); rect && child->activeSelf() && !child->IsDestroyed()) items.push_back(rect);
    Rect room = own.rect();
    float width = room.width - padding.x - padding.y;
    std::vector<Vector2> at(items.size()), sizes(items.size());
    Vector2 pen;
    content = {};
    int perRow = flow == Flow::Across ? int(items.size()) : flow == Flow::Down ? 1
               : columns > 0 ? columns : std::max(1, int((width + spacing.x + 0.01f) / (cell.x + spacing.x)));
    for (size_t i = 0; i < items.size(); i++) {
        sizes[i] = flow == Flow::Grid ? cell : Vector2{items[i]->rect().width, items[i]->rect().height};
        if (stretches && flow == Flow::Down) sizes[i].x = width;
        if (stretches && flow == Flow::Across) sizes[i].y = room.height - padding.z - padding.w;
        at[i] = pen;
        content = {std::max(content.x, pen.x + sizes[i].x), std::max(content.y, pen.y + sizes[i].y)};
        bool rowEnds = int(i + 1) % std::max(perRow, 1) == 0;
        if (rowEnds) pen = {0, pen.y + sizes[i].y + spacing.y};
        else pen.x += sizes[i].x + spacing.x;
    }
    if (fits) {
        Vector2 wanted = content + Vector2{padding.x + padding.y, padding.z + padding.w};
        own.SetSize({flow == Flow::Across ? wanted.x : room.width, flow == Flow::Across ? room.height : wanted.y});
        room = own.rect();
    }
    Vector2 spare{room.width - padding.x - padding.y - content.x, room.height - padding.z - padding.w - content.y};
    Vector2 corner{padding.x + spare.x * alignment.x, -padding.z - spare.y * (1 - alignment.y)};
    for (size_t i = 0; i < items.size(); i++) {
        if (items[i]->anchorMin().x != 0 || items[i]->anchorMin().y != 1 || items[i]->anchorMax().x != 0) items[i]->Anchors({0, 1}, {0, 1});
        if (items[i]->rect().width != sizes[i].x || items[i]->rect().height != sizes[i].y) items[i]->SetSize(sizes[i]);
        // Across the flow a shorter child stands in the middle of a row.
        float drop = flow == Flow::Across ? (content.y - sizes[i].y) / 2 : 0;
        Vector2 middle = items[i]->pivot();
        Vector2 place = corner + Vector2{at[i].x + sizes[i].x * middle.x, -at[i].y - drop - sizes[i].y * (1 - middle.y)};
        if (Vector2 now = items[i]->anchoredPosition(); now.x != place.x || now.y != place.y) items[i]->anchoredPosition(place);
    }
}

void FitContent::Rebuild() {
    auto graphic = sceneObject().GetComponent<Graphic>();
    if (!graphic) return;
    auto& own = static_cast<RectTransform&>(transform());
    Rect now = own.rect();
    Vector2 wanted = graphic->preferredSize(across ? longest : now.width) + extra;
    Vector2 size{across ? wanted.x : now.width, down ? wanted.y : now.height};
    if (std::abs(size.x - now.width) > 0.01f || std::abs(size.y - now.height) > 0.01f) own.SetSize(size);
}

Vector2 ScrollRect::Furthest() const {
    Rect window = static_cast<RectTransform&>(transform()).rect(), inner = content->rect();
    return {across ? std::max(0.0f, inner.width - window.width) : 0, down ? std::max(0.0f, inner.height - window.height) : 0};
}

Vector2 ScrollRect::scrolled() const { return content ? Vector2{-content->anchoredPosition().x, content->anchoredPosition().y} : Vector2{}; }

void ScrollRect::scrolled(Vector2 value) {
    if (content) content->anchoredPosition({across ? -value.x : content->anchoredPosition().x, down ? value.y : content->anchoredPosition().y});
}

void ScrollRect::ToStart() {
    speed = {};
    scrolled({0, 0});
}

void ScrollRect::OnDrag(PointerEvent& event) {
    if (!content) return;
    float scale = transform().lossyScale().x;
    Vector2 way = Vector2{-event.delta.x, event.delta.y} / scale, now = scrolled(), end = Furthest();
    // Beyond an end it follows more and more slowly.
    auto resist = [](float at, float far, float step) {
        float over = at < 0 ? -at : at > far ? at - far : 0;
        return step / (1 + over / 60);
    };
    scrolled({now.x + resist(now.x, end.x, way.x), now.y + resist(now.y, end.y, way.y)});
    float seconds = std::max(Time::unscaledDeltaTime(), 0.001f);
    speed = Vector2::Lerp(speed, way / seconds, 0.5f);
}

void ScrollRect::OnWheel(Vector2 turned) {
    if (!content) return;
    Vector2 end = Furthest(), next = scrolled() - Vector2{turned.x, turned.y} * 80;
    scrolled({std::clamp(next.x, 0.0f, end.x), std::clamp(next.y, 0.0f, end.y)});
}

void ScrollRect::OnAfterFrame() {
    if (!content) return;
    Vector2 end = Furthest();
    if (!held) {
        float seconds = Time::unscaledDeltaTime(), fade = std::pow(0.05f, seconds);
        auto settle = [&](float at, float far, float& way) {
            float goal = std::clamp(at, 0.0f, far);
            if (goal != at) {
                way = 0;
                float next = Lerp(goal, at, std::pow(0.00002f, seconds));
                return std::abs(next - goal) < 0.3f ? goal : next;
            }
            way = std::abs(way) < 8 ? 0 : way * fade;
            return at + way * seconds;
        };
        Vector2 now = scrolled(), next{settle(now.x, end.x, speed.x), settle(now.y, end.y, speed.y)};
        if (next.x != now.x || next.y != now.y) scrolled(next);
    }
    if (bar) {
        float all = content->rect().height, seen = static_cast<RectTransform&>(transform()).rect().height;
        float part = all > 0 ? std::min(1.0f, seen / all) : 1, from = end.y > 0 ? Clamp01(scrolled().y / end.y) * (1 - part) : 0;
        bar->Anchors({0, 1 - from - part}, {1, 1 - from});
        bar->sceneObject().SetActive(part < 0.999f);
    }
}

}  // namespace Engine
