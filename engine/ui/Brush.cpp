/*
 * Turns the shapes of one element after another into overlay batches, in pixels from the top left.
 * Begin fixes axes, blend and shade for an element, Quad and Fan add corners to a pending piece,
 * and a change of texture or End hands that piece to Place. Place asks BatchBelow for a batch and
 * copies the piece in, outline first. Batches and their coverage build up over many elements until
 * Take gives them away, so Begin, the shapes and End must run in that order for each element.
 */
#include "engine/ui/Brush.h"

#include <cmath>

#include "engine/platform/Screen.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

void Shading::Enter(Transform& transform) {
    if (auto* rect = RectTransform::Of(&transform)) rect->parts.shadings.push_back(this);
}

void Shading::Leave(Transform& transform) {
    // The list holds bare pointers, so a component that went away without this would leave one
    // dangling for the next walk.
    if (auto* rect = RectTransform::Of(&transform)) std::erase(rect->parts.shadings, this);
}

void Brush::Begin(const Matrix& place, const Shade& how, OverlayBatch::Blend mix) {
    shade = how;
    shade.alpha *= shade.use;
    blend = mix;
    auto& m = place.m;
    // World places count y from the bottom, batches from the top, so the y parts change sign. A
    // unit 2 pixels wide at zoom 0.5 gives across {1, 0} and unit 1.
    across = Vector2{m[0][0], -m[1][0]} * shade.zoom;
    up = Vector2{m[0][1], -m[1][1]} * shade.zoom;
    origin = {m[0][3] * shade.zoom + shade.shift.x,
              float(Screen::height()) - m[1][3] * shade.zoom - shade.shift.y};
    unit = across.Length();
}

Vector2 Brush::PixelOf(Vector2 p) const {
    Vector2 at = origin + across * p.x + up * p.y;
    return {at.x, float(Screen::height()) - at.y};
}

Rect Brush::Snapped(const Rect& r) const {
    // An upright element has a negative up.y, since pixels count downward here; a mirrored one
    // fails these tests too and is left alone.
    if (across.y != 0 || up.x != 0 || across.x <= 0 || up.y >= 0 || shade.zoom != 1) return r;
    auto snap = [](float at, float length, float start, float axis) {
        // The edge is rounded in pixels and taken back to units: with start 10.3, axis 2 and at 1,
        // 12.3 becomes 12 and from is 0.85.
        float from = (std::round(start + at * axis) - start) / axis;
        float to = (std::round(start + (at + length) * axis) - start) / axis;
        return Vector2{from, length > 0 ? std::max(to - from, 1 / std::abs(axis)) : 0};  // a hairline stays
    };
    Vector2 x = snap(r.x, r.width, origin.x, across.x), y = snap(r.y, r.height, origin.y, up.y);
    return {x.x, y.x, x.y, y.y};
}

void Brush::Start(const Pin<Texture>& next) {
    if (next == texture) return;
    // The pending shapes belong to the old texture, and BatchBelow reads the member, so they must
    // be placed before it changes.
    if (!vertices.empty()) Place();
    texture = next;
}

void Brush::Quad(const Pin<Texture>& from, const Rect& r, const Rect& uv, const Color& color) {
    // Leaving before Start keeps an unseen shape from splitting the piece with its texture.
    if (shade.alpha * color.a <= 0.002f || shade.clip.width < 0) return;
    Start(from);
    uint32_t first = uint32_t(vertices.size());
    Color tint{color.r, color.g, color.b, color.a * shade.alpha};
    Vector2 low = origin + across * r.x + up * r.y, right = across * r.width, high = up * r.height;
    float u = uv.x + uv.width, v = uv.y + uv.height;
    vertices.insert(vertices.end(), {{low, {uv.x, v}, tint},
                                     {low + right, {u, v}, tint},
                                     {low + right + high, {u, uv.y}, tint},
                                     {low + high, {uv.x, uv.y}, tint}});
    indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void Brush::Fan(const Pin<Texture>& from, std::initializer_list<Corner> corners, const Color& color) {
    if (shade.alpha * color.a <= 0.002f || shade.clip.width < 0) return;
    Start(from);
    uint32_t first = uint32_t(vertices.size());
    for (auto& corner : corners)
        vertices.push_back({origin + across * corner.position.x + up * corner.position.y,
                            corner.uv,
                            {color.r, color.g, color.b, color.a * shade.alpha}});
    // The triangles share the first corner: five corners give 0 1 2, 0 2 3 and 0 3 4. Fewer than
    // three corners give no triangle.
    for (uint32_t i = 2; i < corners.size(); i++)
        indices.insert(indices.end(), {first, first + i - 1, first + i});
}

void Brush::End() {
    if (!vertices.empty()) Place();
}

// Puts the piece into a batch, after the copies that make its outline.
void Brush::Place() {
    float low = 1e9f, top = 1e9f, right = -1e9f, bottom = -1e9f;
    for (auto& vertex : vertices) {
        low = std::min(low, vertex.position.x), right = std::max(right, vertex.position.x);
        top = std::min(top, vertex.position.y), bottom = std::max(bottom, vertex.position.y);
    }
    // The width is in the element's units and unit makes it pixels; the bounds grow by it so that
    // the coverage includes the outline.
    float around = shade.outline.a > 0 ? shade.outlineWidth * unit : 0;
    OverlayBatch& batch =
        BatchBelow({low - around, top - around, right - low + 2 * around, bottom - top + 2 * around});
    auto add = [&](Vector2 aside, const Color* color) {
        size_t first = batch.vertices.size(), from = batch.indices.size();
        batch.vertices.insert(batch.vertices.end(), vertices.begin(), vertices.end());
        batch.indices.resize(from + indices.size());
        // Indices count from the piece's own first vertex: behind 8 vertices already in the batch,
        // index 2 becomes 10.
        for (size_t i = 0; i < indices.size(); i++) batch.indices[from + i] = uint32_t(first) + indices[i];
        if (!color) return;
        for (size_t i = first; i < batch.vertices.size(); i++) {
            batch.vertices[i].position += aside;
            // An outline of alpha 0.5 around a corner of 0.8 gets 0.4, so it fades with its
            // element.
            batch.vertices[i].color = {color->r, color->g, color->b, color->a * batch.vertices[i].color.a};
        }
    };
    if (around > 0)
        for (Vector2 side : {Vector2{1, 1}, {1, -1}, {-1, 1}, {-1, -1}}) add(side * around, &shade.outline);
    add({0, 0}, nullptr);
    vertices.clear();
    indices.clear();
}

// Searches from the newest batch back and joins the first of the same texture, blend and clip. A
// batch of another kind that has drawn in one of the same cells ends the search, as joining
// anything older would put the piece beneath it. Cells are coarse, so a near miss may cost an
// extra batch but does not harm the order.
OverlayBatch& Brush::BatchBelow(const Rect& bounds) {
    float column = float(Screen::width()) / 128, row = float(Screen::height()) / 72;
    auto cell = [](float at, int last) { return size_t(std::clamp(int(std::floor(at)), 0, last)); };
    size_t left = cell(bounds.x / column, 127), right = cell((bounds.x + bounds.width) / column, 127);
    size_t top = cell(bounds.y / row, 71), bottom = cell((bounds.y + bounds.height) / row, 71);
    // On a screen 1280 pixels wide a column is 10 pixels: bounds from 25 to 55 give left 2 and
    // right 5, so four ones move up to bits 2 to 5.
    auto columns = (~std::bitset<128>() >> (127 - (right - left))) << left;
    size_t found = batches.size();
    for (size_t i = batches.size(); i-- > 0;) {
        auto& batch = batches[i];
        if (batch.texture == texture && batch.blend == blend && batch.clip == shade.clip) {
            found = i;
            break;
        }
        bool hides = false;
        for (size_t y = top; y <= bottom && !hides; y++) hides = (covered[i].rows[y] & columns).any();
        if (hides) break;
    }
    if (found == batches.size()) {
        batches.push_back({texture, blend, shade.clip, {}, {}});
        covered.emplace_back();
    }
    // Entry i of covered belongs to batch i. Without these marks later pieces could slip beneath
    // this one.
    for (size_t y = top; y <= bottom; y++) covered[found].rows[y] |= columns;
    return batches[found];
}

std::vector<OverlayBatch> Brush::Take() {
    texture = nullptr;
    covered.clear();
    return std::exchange(batches, {});
}

}  // namespace Engine
