/*
 * Draws a sprite whole, in nine parts, as tiles or partly filled, and tests touches against its
 * picture. Draw turns a fill from one side into a window, and Show cuts each piece to it; a round
 * fill goes by angles instead. Laid divides an axis into stretches that pair a piece of the
 * rectangle with pixels of the sprite, and IsHit reads the same stretches backwards, from a place
 * to a pixel. Stretches count pixels from the lower edge but the texture counts from the top, so
 * each step that goes to the texture turns the vertical axis over.
 */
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
    // Also keeps a sprite without a size from being divided by.
    if (!keepsAspect || own.x <= 0 || own.y <= 0) return rect;
    // A sprite of 100 by 50 in a place of 200 by 200 grows by the smaller factor, 2, to 200 by
    // 100, and has 50 free above and below.
    Vector2 size = own * std::min(rect.width / own.x, rect.height / own.y);
    return {rect.x + (rect.width - size.x) / 2, rect.y + (rect.height - size.y) / 2, size.x, size.y};
}

bool Image::Stretch::Cut(float low, float high) {
    // Empty stretches, such as the unused ones from Laid, end here, before the division.
    if (to <= from) return false;
    // The pixels are cut along with the ends, so the picture is covered and not squeezed: 0 to 100
    // showing pixels 0 to 50, cut at 40, shows 0 to 20.
    float pixels = (lastPixel - firstPixel) / (to - from);
    if (from < low) firstPixel += (low - from) * pixels, from = low;
    if (to > high) lastPixel -= (to - high) * pixels, to = high;
    return to > from;
}

// Corners keep their size, unless two of them don't fit; what lies between them stretches.
Image::Axis Image::Laid(float from, float length, float pixels, const Sprite& sprite) {
    if (sprite.border <= 0) {
        // The margin lies outside the rectangle and grows with the picture: 120 pixels at scale 1
        // with a margin of 10 have 100 inside, so at a length of 200 the margin becomes 20.
        float own = pixels / sprite.scale - 2 * sprite.margin,
              margin = own > 0 ? sprite.margin * length / own : 0;
        float edge = sprite.margin > 0 ? 0 : 0.5f;  // keeps the neighbour on the texture out
        return {{{}, {from - margin, from + length + margin, edge, pixels - edge}, {}}};
    }
    float low = from - sprite.margin, high = from + length + sprite.margin;
    // Where 30 must hold two borders of 20, each gets 15 but still shows all its pixels.
    float border = std::min(sprite.border, (high - low) / 2), corner = sprite.border * sprite.scale;
    // A short middle shows a part of the sprite's, not all of it squeezed.
    float room = (high - low - 2 * border) * sprite.scale,
          spare = std::max(0.0f, pixels - 2 * corner - room) / 2;
    // With 100 pixels, corners of 20 and room for 30, spare is 15 and the middle shows pixels 35
    // to 65. With room for more than the 60 between the corners, spare is 0 and they stretch.
    return {{{low, low + border, 0, corner},
             {low + border, high - border, corner + spare, pixels - corner - spare},
             {high - border, high, pixels - corner, pixels}}};
}

void Image::Draw(Brush& brush, const Rect& exact) {
    if (fill != Fill::None && fillAmount <= 0) return;
    Rect rect = brush.Snapped(exact);

    constexpr float far = 1e6f;
    // Sides that the fill doesn't touch stay far away. From the right at 0.25, a rectangle at 10
    // and 200 wide is seen from 160 on.
    float part = Clamp01(fillAmount), left = -far, right = far, bottom = -far, top = far;
    if (fill == Fill::Left) right = rect.x + rect.width * part;
    if (fill == Fill::Right) left = rect.x + rect.width * (1 - part);
    if (fill == Fill::Bottom) top = rect.y + rect.height * part;
    if (fill == Fill::Top) bottom = rect.y + rect.height * (1 - part);
    Rect window{left, bottom, right - left, top - bottom};

    const Sprite* picture = shown();
    if (!picture || !picture->texture)
        return Show(brush, {rect.x, rect.x + rect.width, 0, 1}, {rect.y, rect.y + rect.height, 0, 1}, window);
    if (tiles) return ShowTiles(brush, rect, window);
    Rect fitted = Fitted(rect);
    Axis across = Laid(fitted.x, fitted.width, picture->pixels.width, *picture);
    Axis up = Laid(fitted.y, fitted.height, picture->pixels.height, *picture);
    if (fill == Fill::Round) return ShowRound(brush, across, up);
    // Without a border, eight of the nine pairs are empty and fall out in Show.
    for (auto& y : up)
        for (auto& x : across) Show(brush, x, y, window);
}

void Image::Show(Brush& brush, Stretch x, Stretch y, const Rect& window) const {
    // The stretches are copies, so cutting them leaves the caller's as they were for the next
    // pair.
    if (!x.Cut(window.x, window.x + window.width) || !y.Cut(window.y, window.y + window.height)) return;
    Rect where{x.from, y.from, x.to - x.from, y.to - y.from};
    const Sprite* picture = shown();
    if (!picture || !picture->texture) return brush.Quad({}, where, {0, 0, 1, 1}, shownColor());
    const Rect& p = picture->pixels;
    float u = 1 / float(picture->texture->width()), v = 1 / float(picture->texture->height());
    // Of a sprite 64 high at the top of its texture, the lowest 16 pixels are rows 48 to 64.
    Rect uv{(p.x + x.firstPixel) * u, (p.y + p.height - y.lastPixel) * v, (x.lastPixel - x.firstPixel) * u,
            (y.lastPixel - y.firstPixel) * v};
    brush.Quad(picture->texture, where, uv, shownColor());
}

void Image::ShowTiles(Brush& brush, const Rect& rect, const Rect& window) const {
    const Sprite* picture = shown();
    Vector2 own = picture->nativeSize();
    // The loops below step by this size and would not end at 0.
    if (own.x < 1 || own.y < 1) return;
    float first = picture->margin * picture->scale;
    auto tile = [&](float from, float end, float length) {
        // The last tile is cut, not squeezed: tiles of 100 in 250 end with one that shows its
        // first half.
        float size = std::min(length, end - from);
        return Stretch{from, from + size, first, first + size * picture->scale};
    };
    for (float y = rect.y; y < rect.y + rect.height; y += own.y)
        for (float x = rect.x; x < rect.x + rect.width; x += own.x)
            Show(brush, tile(x, rect.x + rect.width, own.x), tile(y, rect.y + rect.height, own.y), window);
}

// Around its middle, beginning at the top.
void Image::ShowRound(Brush& brush, const Axis& x, const Axis& y) const {
    const Sprite& picture = *shown();
    const Rect& p = picture.pixels;
    float width = float(picture.texture->width()), height = float(picture.texture->height());
    // With a border the outer stretches mark the ends, without one the middle stretch alone does.
    // The picture is then drawn as one piece between them.
    size_t first = picture.border > 0 ? 0 : 1, last = 2 - first;
    float left = x[first].from, right = x[last].to, bottom = y[first].from, top = y[last].to;
    auto corner = [&](Vector2 at) {  // 0 to 1 from the lower left
        return Brush::Corner{{Lerp(left, right, at.x), Lerp(bottom, top, at.y)},
                             {(p.x + p.width * at.x) / width, (p.y + p.height * (1 - at.y)) / height}};
    };
    auto rim = [&](float turn) {
        float angle = turn * 2 * pi, s = std::sin(angle), c = std::cos(angle);
        // Brings the point from a circle out to the edge of the square: at an eighth of a turn
        // sine and cosine are both 0.707, reach is 0.707, and the point is the corner {1, 1}.
        float reach = 0.5f / std::max(std::abs(s), std::abs(c));
        return corner({0.5f + s * reach * (clockwise ? 1 : -1), 0.5f + c * reach});
    };
    float part = Clamp01(fillAmount), from = 0;
    // Stops at each corner, since a triangle reaching past one would cut it off. At 0.5 the pieces
    // end at 0.125, 0.375 and 0.5, and the rest are empty.
    for (float end : {0.125f, 0.375f, 0.625f, 0.875f, 1.0f}) {
        float to = std::min(end, part);
        if (to > from) brush.Fan(picture.texture, {corner({0.5f, 0.5f}), rim(from), rim(to)}, shownColor());
        from = to;
    }
}

bool Image::IsHit(Vector2 local, const Rect& rect) const {
    if (!rect.Contains(local)) return false;
    const Sprite* picture = shown();
    if (touchOpacity <= 0 || !picture || !picture->texture) return true;
    const Rect& p = picture->pixels;
    Rect fitted = Fitted(rect);
    // Gives -1 where no stretch lies, so a touch beside a picture that keeps its aspect misses.
    auto pixelAt = [](const Axis& axis, float at) {
        for (auto& one : axis)
            if (at >= one.from && at < one.to)
                return Lerp(one.firstPixel, one.lastPixel, (at - one.from) / (one.to - one.from));
        return -1.0f;
    };
    Vector2 pixel{pixelAt(Laid(fitted.x, fitted.width, p.width, *picture), local.x),
                  pixelAt(Laid(fitted.y, fitted.height, p.height, *picture), local.y)};
    if (pixel.x < 0 || pixel.y < 0) return false;
    Vector2 size{float(picture->texture->width()), float(picture->texture->height())};
    return picture->texture->Opacity({(p.x + pixel.x) / size.x, (p.y + p.height - pixel.y) / size.y}) >=
           touchOpacity;
}

}  // namespace Engine
