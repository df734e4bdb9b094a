#include "engine/ui/Graphic.h"

#include <cmath>

#include "engine/math/Scalar.h"
#include "engine/platform/Screen.h"

namespace Engine {

OverlayBatch& Brush::BatchFor(const Pin<Texture>& texture) {
    if (!batches.empty()) {
        auto& last = batches.back();
        if (last.texture == texture && last.blend == blend && last.clip == clip) return last;
    }
    batches.push_back({texture, blend, clip, {}, {}});
    return batches.back();
}

void Brush::Fan(const Pin<Texture>& texture, const std::vector<Corner>& corners, const Color& color) {
    if (corners.size() < 3 || alpha * color.a <= 0.002f || clip.width < 0) return;
    auto& batch = BatchFor(texture);
    uint32_t first = uint32_t(batch.vertices.size());
    float height = float(Screen::height());
    Color tint{color.r, color.g, color.b, color.a * alpha};
    for (auto& corner : corners) {
        Vector3 at = place.Point({corner.position.x, corner.position.y, 0});
        batch.vertices.push_back({{at.x, height - at.y}, corner.uv, tint});
    }
    for (uint32_t i = 2; i < corners.size(); i++) batch.indices.insert(batch.indices.end(), {first, first + i - 1, first + i});
}

void Brush::Quad(const Pin<Texture>& texture, const Rect& r, const Rect& uv, const Color& color) {
    Fan(texture, {{{r.x, r.y}, {uv.x, uv.y + uv.height}}, {{r.x + r.width, r.y}, {uv.x + uv.width, uv.y + uv.height}},
                  {{r.x + r.width, r.y + r.height}, {uv.x + uv.width, uv.y}}, {{r.x, r.y + r.height}, {uv.x, uv.y}}}, color);
}

void Image::SetNativeSize() {
    if (sprite) rectTransform().SetSize(sprite->nativeSize());
}

Rect Image::Shown(const Rect& rect) const {
    if (!sprite || !keepsAspect) return rect;
    Vector2 own = sprite->nativeSize();
    float k = std::min(rect.width / own.x, rect.height / own.y);
    return {rect.x + (rect.width - own.x * k) / 2, rect.y + (rect.height - own.y * k) / 2, own.x * k, own.y * k};
}

void Image::Draw(Brush& brush, const Rect& rect) {
    if (!sprite) return brush.Quad({}, rect, {0, 0, 1, 1}, color);
    if (sprite->border > 0 && fill == Fill::None) return DrawSliced(brush, rect);
    Rect shown = Shown(rect);
    Vector2 own = sprite->nativeSize();
    float mx = sprite->margin * shown.width / own.x, my = sprite->margin * shown.height / own.y;
    shown = {shown.x - mx, shown.y - my, shown.width + mx * 2, shown.height + my * 2};
    float w = float(sprite->texture->width()), h = float(sprite->texture->height());
    Rect uv{sprite->pixels.x / w, sprite->pixels.y / h, sprite->pixels.width / w, sprite->pixels.height / h};
    if (fill == Fill::None) brush.Quad(sprite->texture, shown, uv, color);
    else DrawFilled(brush, shown, uv);
}

void Image::DrawSliced(Brush& brush, const Rect& rect) const {
    float w = float(sprite->texture->width()), h = float(sprite->texture->height()), m = sprite->margin;
    Rect outer{rect.x - m, rect.y - m, rect.width + 2 * m, rect.height + 2 * m};
    // Corners keep their size, unless two of them don't fit.
    float border = std::min({sprite->border, outer.width / 2, outer.height / 2});
    float pixels = sprite->border * sprite->scale;
    float xs[4] = {outer.x, outer.x + border, outer.x + outer.width - border, outer.x + outer.width};
    float ys[4] = {outer.y + outer.height, outer.y + outer.height - border, outer.y + border, outer.y};
    const Rect& p = sprite->pixels;
    float us[4] = {p.x / w, (p.x + pixels) / w, (p.x + p.width - pixels) / w, (p.x + p.width) / w};
    float vs[4] = {p.y / h, (p.y + pixels) / h, (p.y + p.height - pixels) / h, (p.y + p.height) / h};
    for (int j = 0; j < 3; j++)
        for (int i = 0; i < 3; i++)
            if (xs[i + 1] > xs[i] && ys[j] > ys[j + 1])
                brush.Quad(sprite->texture, {xs[i], ys[j + 1], xs[i + 1] - xs[i], ys[j] - ys[j + 1]}, {us[i], vs[j], us[i + 1] - us[i], vs[j + 1] - vs[j]}, color);
}

void Image::DrawFilled(Brush& brush, const Rect& r, const Rect& uv) const {
    float part = Clamp01(fillAmount);
    if (part <= 0) return;
    if (fill != Fill::Round) {
        float x0 = fill == Fill::Right ? 1 - part : 0, x1 = fill == Fill::Left ? part : 1;
        float y0 = fill == Fill::Top ? 1 - part : 0, y1 = fill == Fill::Bottom ? part : 1;
        return brush.Quad(sprite->texture, {r.x + r.width * x0, r.y + r.height * y0, r.width * (x1 - x0), r.height * (y1 - y0)},
                          {uv.x + uv.width * x0, uv.y + uv.height * (1 - y1), uv.width * (x1 - x0), uv.height * (y1 - y0)}, color);
    }
    // Around its middle, beginning at the top: the rim of the square between the two angles.
    std::vector<Brush::Corner> corners{{r.Center(), uv.Center()}};
    auto rim = [&](float turn) {
        float a = turn * 2 * pi, s = std::sin(a), c = std::cos(a), k = 0.5f / std::max(std::abs(s), std::abs(c));
        Vector2 at{0.5f + s * k * (clockwise ? 1 : -1), 0.5f + c * k};
        corners.push_back({{r.x + r.width * at.x, r.y + r.height * at.y}, {uv.x + uv.width * at.x, uv.y + uv.height * (1 - at.y)}});
    };
    rim(0);
    for (float corner : {0.125f, 0.375f, 0.625f, 0.875f})
        if (corner < part) rim(corner);
    rim(part);
    for (size_t i = 2; i < corners.size(); i++) brush.Fan(sprite->texture, {corners[0], corners[i - 1], corners[i]}, color);
}

bool Image::IsHit(Vector2 local, const Rect& rect) const {
    if (!rect.Contains(local)) return false;
    if (touchOpacity <= 0 || !sprite) return true;
    Vector2 part = (local - rect.Min()) * Vector2{1 / rect.width, 1 / rect.height};
    Vector2 pixel{sprite->pixels.x + part.x * sprite->pixels.width, sprite->pixels.y + (1 - part.y) * sprite->pixels.height};
    return sprite->texture->Opacity(pixel * Vector2{1 / float(sprite->texture->width()), 1 / float(sprite->texture->height())}) >= touchOpacity;
}

void RadarImage::Draw(Brush& brush, const Rect& rect) {
    auto corner = [&](size_t i) {
        float a = 2 * pi * float(i) / float(values.size());
        return Brush::Corner{rect.Center() + Vector2{std::sin(a) * rect.width, std::cos(a) * rect.height} * (0.5f * Clamp01(values[i])), {0, 0}};
    };
    for (size_t i = 0; i < values.size(); i++) brush.Fan({}, {{rect.Center(), {}}, corner(i), corner((i + 1) % values.size())}, color);
}

}  // namespace Engine
