/*
 * Sizes and places rectangles from what they contain. Layouts enter themselves at their rectangle
 * while enabled; the static Rebuild walks the tree from the innermost objects outwards and calls
 * them, again and again until a pass changes nothing. For that to happen, layouts write a size or
 * place just where it differs. A LayoutGroup first collects its children with their sizes, then
 * fits itself to them, and at last places them in the room it has.
 */
#include "engine/ui/Layouts.h"

#include <cmath>
#include <limits>

#include "engine/object/SceneObject.h"
#include "engine/ui/Graphic.h"

namespace Engine {

void Layout::OnEnabled() {
    if (auto* rect = RectTransform::Of(&transform())) rect->parts.layouts.push_back(this);
}

void Layout::OnDisabled() {
    if (auto* rect = RectTransform::Of(&transform())) std::erase(rect->parts.layouts, this);
}

static void RebuildOnce(SceneObject& object) {
    if (!object.activeSelf() || object.IsDestroyed()) return;
    for (auto& child : object.children()) RebuildOnce(*child);
    if (auto* rect = RectTransform::Of(&object.transform()))
        for (Layout* layout : rect->parts.layouts) layout->Rebuild();
}

void Layout::Rebuild(SceneObject& object) {
    // A text that was given another width may want another height, and so on inwards.
    for (int round = 0; round < 4; round++) {
        // The count tells whether the pass arranged anything. Four rounds are the limit for
        // layouts that keep changing each other.
        unsigned before = RectTransform::arrangements();
        RebuildOnce(object);
        if (RectTransform::arrangements() == before) break;
    }
}

void LayoutGroup::Rebuild() {
    auto& own = RectTransform::Get(transform());
    const Vector2 content = Collect(Inner(own.rect()));
    if (fits) {
        Vector2 now = own.rect().Size(), size = now, least;
        // Stays zero unless it fills. Content of 300 with 10 of padding on both sides makes 320,
        // but 400 in a parent of 400.
        if (auto* parent = fills ? RectTransform::Of(transform().parent()) : nullptr)
            least = parent->rect().Size();
        if (flow == Flow::Across)
            size.x = std::max(content.x + (padding.x + padding.y), least.x);
        else
            size.y = std::max(content.y + (padding.z + padding.w), least.y);
        if (size.x != now.x || size.y != now.y) own.SetSize(size);
    }
    // Measured anew, as the size may have just changed. It is negative when the children need more
    // than there is; the alignment then decides over which side they run.
    const Vector2 spare = Inner(own.rect()) - content;
    // Heights count downwards from the upper left corner, so they are negative: padding of 10 at
    // the top and 40 to spare, aligned at 0.5, give -30.
    const Vector2 corner{padding.x + spare.x * alignment.x, -padding.z - spare.y * (1 - alignment.y)};
    for (auto& item : items) Place(item, corner, content);
}

Vector2 LayoutGroup::Inner(const Rect& room) const {
    return {room.width - padding.x - padding.y, room.height - padding.z - padding.w};
}

int LayoutGroup::ItemsInARow(float width) const {
    if (flow == Flow::Across) return std::numeric_limits<int>::max();
    if (flow == Flow::Down) return 1;
    // The last cell in a row needs no spacing after it, so one is added to the width: 460 with
    // cells of 140 and spacing 20 gives 480 / 160, three cells. The small extra is for rounding;
    // at least 1, because Collect divides by it.
    return columns > 0 ? columns : std::max(1, int((width + spacing.x + 0.01f) / (cell.x + spacing.x)));
}

Vector2 LayoutGroup::Collect(Vector2 room) {
    const int perRow = ItemsInARow(room.x);
    items.clear();
    Vector2 content, pen;
    for (auto& child : sceneObject().children()) {
        auto* rect = RectTransform::Of(&child->transform());
        if (!rect || !child->activeSelf() || child->IsDestroyed()) continue;
        Vector2 size = flow == Flow::Grid ? cell : rect->rect().Size();
        if (stretches && flow == Flow::Down) size.x = room.x;
        if (stretches && flow == Flow::Across) size.y = room.y;
        items.push_back({rect, size, pen});
        // Taken from the far end of each child, not from the pen, which has already added a
        // spacing that may not be used.
        content = {std::max(content.x, pen.x + size.x), std::max(content.y, pen.y + size.y)};
        if (int(items.size()) % perRow == 0)
            pen = {0, pen.y + size.y + spacing.y};
        else
            pen.x += size.x + spacing.x;
    }
    return content;
}

void LayoutGroup::Place(const Item& item, Vector2 corner, Vector2 content) const {
    auto& [rect, size, at] = item;
    Vector2 low = rect->anchorMin(), high = rect->anchorMax(), middle = rect->pivot();
    // The place worked out below counts from the parent's upper left corner, so both anchors must
    // be there first.
    if (low.x != 0 || low.y != 1 || high.x != 0 || high.y != 1) rect->Anchors({0, 1}, {0, 1});
    if (Vector2 now = rect->rect().Size(); now.x != size.x || now.y != size.y) rect->SetSize(size);
    // Beside taller ones in its row, or wider ones in its column, it follows the alignment.
    Vector2 aside{flow == Flow::Down ? (content.x - size.x) * alignment.x : 0,
                  flow == Flow::Across ? (content.y - size.y) * (1 - alignment.y) : 0};
    // The position is that of the pivot: 100 by 40 with its pivot in the middle goes 50 right and
    // 20 down from its corner.
    Vector2 place =
        corner + Vector2{at.x + aside.x + size.x * middle.x, -at.y - aside.y - size.y * (1 - middle.y)};
    if (Vector2 now = rect->anchoredPosition(); now.x != place.x || now.y != place.y)
        rect->anchoredPosition(place);
}

void FitContent::Rebuild() {
    auto& own = RectTransform::Get(transform());
    const Graphic* graphic = own.parts.graphic;
    if (!graphic) return;
    Rect now = own.rect();
    // Growing across, the width is bounded by longest; otherwise the present width is kept and the
    // height follows from it.
    Vector2 wanted = graphic->preferredSize(across ? longest : now.width) + extra;
    Vector2 size{across ? wanted.x : now.width, down ? wanted.y : now.height};
    // The tolerance keeps rounding in the measured size from causing another pass.
    if (std::abs(size.x - now.width) > 0.01f || std::abs(size.y - now.height) > 0.01f) own.SetSize(size);
}

}  // namespace Engine
