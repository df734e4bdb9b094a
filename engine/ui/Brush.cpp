#include "engine/ui/Brush.h"

#include <cmath>

#include "engine/platform/Screen.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

void Shading::Enter(Transform& transform) {
    if (auto* rect = RectTransform::Of(&transform)) rect->parts.shadings.push_back(this);
}

void Shading::Leave(Transform& transform) {
    if (auto* rect = RectTransform::Of(&transform)) std::erase(rect->parts.shadings, this);
}

void Brush::Begin(const Matrix& where, const Shade& how, OverlayBatch::Blend mix) {
    place = where;
    shade = how;
    blend = mix;
    unit = std::hypot(place.m[0][0], place.m[1][0]) * shade.zoom;
    height = float(Screen::height());
}

Vector2 Brush::PixelOf(Vector2 p) const {
    auto& m = place.m;
    return Vector2{m[0][0] * p.x + m[0][1] * p.y + m[0][3], m[1][0] * p.x + m[1][1] * p.y + m[1][3]} * shade.zoom + shade.shift;
}

void Brush::Start(const Pin<Texture>& next) {
    if (next == texture || vertices.empty()) {
        texture = next;
        return;
    }
    Place();
    texture = next;
}

void Brush::Add(Vector2 local, Vector2 uv, const Color& color) {
    Vector2 at = PixelOf(local);
    vertices.push_back({{at.x, height - at.y}, uv, {color.r, color.g, color.b, color.a * shade.alpha}});
}

void Brush::Quad(const Pin<Texture>& from, const Rect& r, const Rect& uv, const Color& color) {
    Fan(from, {{{r.x, r.y}, {uv.x, uv.y + uv.height}}, {{r.x + r.width, r.y}, {uv.x + uv.width, uv.y + uv.height}},
               {{r.x + r.width, r.y + r.height}, {uv.x + uv.width, uv.y}}, {{r.x, r.y + r.height}, {uv.x, uv.y}}}, color);
}

void Brush::Fan(const Pin<Texture>& from, std::initializer_list<Corner> corners, const Color& color) {
    if (shade.alpha * color.a <= 0.002f || shade.clip.width < 0) return;
    Start(from);
    uint32_t first = uint32_t(vertices.size());
    for (auto& corner : corners) Add(corner.position, corner.uv, color);
    for (uint32_t i = 2; i < corners.size(); i++) indices.insert(indices.end(), {first, first + i - 1, first + i});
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
    float around = shade.outline.a > 0 ? shade.outlineWidth * unit : 0;
    OverlayBatch& batch = BatchBelow({low - around, top - around, right - low + 2 * around, bottom - top + 2 * around});
    auto add = [&](Vector2 aside, const Color* color) {
        uint32_t first = uint32_t(batch.vertices.size());
        for (auto vertex : vertices) {
            vertex.position += aside;
            if (color) vertex.color = {color->r, color->g, color->b, color->a * vertex.color.a};
            batch.vertices.push_back(vertex);
        }
        for (uint32_t index : indices) batch.indices.push_back(first + index);
    };
    if (around > 0)
        for (Vector2 side : {Vector2{1, 1}, {1, -1}, {-1, 1}, {-1, -1}}) add(side * around, &shade.outline);
    add({0, 0}, nullptr);
    vertices.clear();
    indices.clear();
}

OverlayBatch& Brush::BatchBelow(const Rect& bounds) {
    float column = float(Screen::width()) / 64, row = height / 36;
    auto cell = [](float at, int last) { return std::clamp(int(std::floor(at)), 0, last); };
    int left = cell(bounds.x / column, 63), right = cell((bounds.x + bounds.width) / column, 63);
    int top = cell(bounds.y / row, 35), bottom = cell((bounds.y + bounds.height) / row, 35);
    uint64_t columns = (~0ull >> (63 - (right - left))) << left;
    size_t found = batches.size();
    for (size_t i = batches.size(); i-- > 0;) {
        auto& batch = batches[i];
        if (batch.texture == texture && batch.blend == blend && batch.clip == shade.clip) {
            found = i;
            break;
        }
        bool hides = false;
        for (int y = top; y <= bottom && !hides; y++) hides = covered[i].rows[size_t(y)] & columns;
        if (hides) break;
    }
    if (found == batches.size()) {
        batches.push_back({texture, blend, shade.clip, {}, {}});
        covered.emplace_back();
    }
    for (int y = top; y <= bottom; y++) covered[found].rows[size_t(y)] |= columns;
    return batches[found];
}

std::vector<OverlayBatch> Brush::Take() {
    covered.clear();
    return std::exchange(batches, {});
}

}  // namespace Engine
