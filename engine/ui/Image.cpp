#include "engine/ui/Image.h"

#include <cmath>

#include "engine/math/Scalar.h"

namespace Engine {

void Image::SetNativeSize() {
    if (sprite) rectTransform().SetSize(sprite->nativeSize());
}

Rect Image::Fitted(const Rect& rect) const {
    const Sprite* picture = shown();
    Vector2 own = picture ? picture->nativeSize() : Vector2{};
    if (!keepsAspect || own.x <= 0 || own.y <= 0) return rect;
    float k = std::min(rect.width / own.x, rect.height / own.y);
    return {rect.x + (rect.width - own.x * k) / 2, rect.y + (rect.height - own.y * k) / 2, own.x * k, own.y * k};
}

Rect Image::Window(const Rect& r) const {
    constexpr float far = 1e6f;
    float part = Clamp01(fillAmount), x = r.x + r.width * part, y = r.y + r.height * part;
    switch (fill) {
        case Fill::Left: return {-far, -far, far + x, 2 * far};
        case Fill::Right: return {r.x + r.width * (1 - part), -far, 2 * far, 2 * far};
        case Fill::Bottom: return {-far, -far, 2 * far, far + y};
        case Fill::Top: return {-far, r.y + r.height * (1 - part), 2 * far, 2 * far};
        default: return {-far, -far, 2 * far, 2 * far};
    }
}

// Corners keep their size, unless two of them don't fit; what lies between them stretches.
Image::Stops Image::Stretched(float from, float length, float pixels, const Sprite& sprite) {
    float own = pixels / sprite.scale - 2 * sprite.margin;
    if (sprite.border <= 0) {
        float margin = own > 0 ? sprite.margin * length / own : 0, edge = sprite.margin > 0 ? 0 : 0.5f;  // the neighbour on the texture stays out
        float low = from - margin, high = from + length + margin;
        return {{low, low, high, high}, {0, edge, 0}, {0, pixels - edge, 0}};
    }
    float low = from - sprite.margin, high = from + length + sprite.margin, border = std::min(sprite.border, (high - low) / 2);
    float corner = sprite.border * sprite.scale, room = (high - low - 2 * border) * sprite.scale;
    float left = std::max(0.0f, pixels - 2 * corner - room) / 2;  // a short middle shows a part, not all of it squeezed
    return {{low, low + border, high - border, high}, {0, corner + left, pixels - corner}, {corner, pixels - corner - left, pixels}};
}

void Image::Draw(Brush& brush, const Rect& exact) {
    Rect rect = brush.Snapped(exact);
    const Sprite* picture = shown();
    const Color& color = shownColor();
    if (fill != Fill::None && fillAmount <= 0) return;
    Rect window = Window(rect);
    if (!picture || !picture->texture) {
        float x = std::max(rect.x, window.x), y = std::max(rect.y, window.y);
        return brush.Quad({}, {x, y, std::min(rect.x + rect.width, window.x + window.width) - x, std::min(rect.y + rect.height, window.y + window.height) - y}, {0, 0, 1, 1}, color);
    }
    const Rect& p = picture->pixels;
    float w = float(picture->texture->width()), h = float(picture->texture->height());
    auto part = [&](float x0, float x1, float y0, float y1, float u0, float u1, float v0, float v1) {  // v counts upwards here
        auto cut = [](float& a, float& b, float& s, float& t, float low, float high) {
            float a0 = a, length = b - a, s0 = s, pixels = t - s;
            if (a < low) a = low, s = s0 + pixels * (low - a0) / length;
            if (b > high) b = high, t = s0 + pixels * (high - a0) / length;
            return b > a;
        };
        if (x1 <= x0 || y1 <= y0 || !cut(x0, x1, u0, u1, window.x, window.x + window.width) || !cut(y0, y1, v0, v1, window.y, window.y + window.height)) return;
        brush.Quad(picture->texture, {x0, y0, x1 - x0, y1 - y0}, {(p.x + u0) / w, (p.y + p.height - v1) / h, (u1 - u0) / w, (v1 - v0) / h}, color);
    };
    if (tiles) {
        Vector2 own = picture->nativeSize();
        if (own.x < 1 || own.y < 1) return;
        float m = picture->margin * picture->scale;
        for (float y = 0; y < rect.height; y += own.y)
            for (float x = 0; x < rect.width; x += own.x) {
                float width = std::min(own.x, rect.width - x), height = std::min(own.y, rect.height - y);
                part(rect.x + x, rect.x + x + width, rect.y + y, rect.y + y + height, m, m + width * picture->scale, m, m + height * picture->scale);
            }
        return;
    }
    Rect fitted = Fitted(rect);
    Stops x = Stretched(fitted.x, fitted.width, p.width, *picture), y = Stretched(fitted.y, fitted.height, p.height, *picture);
    if (fill == Fill::Round)
        return DrawRound(brush, {x.place[0], y.place[0], x.place[3] - x.place[0], y.place[3] - y.place[0]}, {p.x / w, p.y / h, p.width / w, p.height / h});
    for (size_t j = 0; j < 3; j++)
        for (size_t i = 0; i < 3; i++)
            part(x.place[i], x.place[i + 1], y.place[j], y.place[j + 1], x.from[i], x.to[i], y.from[j], y.to[j]);
}

// Around its middle, beginning at the top.
void Image::DrawRound(Brush& brush, const Rect& r, const Rect& uv) const {
    auto rim = [&](float turn) {
        float a = turn * 2 * pi, s = std::sin(a), c = std::cos(a), k = 0.5f / std::max(std::abs(s), std::abs(c));
        Vector2 at{0.5f + s * k * (clockwise ? 1 : -1), 0.5f + c * k};
        return Brush::Corner{{r.x + r.width * at.x, r.y + r.height * at.y}, {uv.x + uv.width * at.x, uv.y + uv.height * (1 - at.y)}};
    };
    float part = Clamp01(fillAmount), from = 0;
    for (float corner : {0.125f, 0.375f, 0.625f, 0.875f, 1.0f}) {
        float to = std::min(corner, part);
        if (to > from) brush.Fan(shown()->texture, {{r.Center(), uv.Center()}, rim(from), rim(to)}, shownColor());
        from = to;
    }
}

bool Image::IsHit(Vector2 local, const Rect& rect) const {
    if (!rect.Contains(local)) return false;
    const Sprite* picture = shown();
    if (touchOpacity <= 0 || !picture || !picture->texture) return true;
    const Rect& p = picture->pixels;
    Rect fitted = Fitted(rect);
    auto pixelAt = [](const Stops& stops, float at) {
        size_t i = at < stops.place[1] ? 0 : at < stops.place[2] ? 1 : 2;
        float length = stops.place[i + 1] - stops.place[i];
        return stops.from[i] + (length > 0 ? (at - stops.place[i]) / length : 0) * (stops.to[i] - stops.from[i]);
    };
    Vector2 pixel{p.x + pixelAt(Stretched(fitted.x, fitted.width, p.width, *picture), local.x),
                  p.y + p.height - pixelAt(Stretched(fitted.y, fitted.height, p.height, *picture), local.y)};
    return picture->texture->Opacity(pixel * Vector2{1 / float(picture->texture->width()), 1 / float(picture->texture->height())}) >= touchOpacity;
}

}  // namespace Engine
