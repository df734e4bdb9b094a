/*
 * Enters a graphic at its rectangle, which has room for one, and draws the radar figure as a fan
 * of triangles.
 */
#include "engine/ui/Graphic.h"

#include <cmath>

#include "engine/math/Scalar.h"
#include "engine/object/Log.h"
#include "engine/object/SceneObject.h"

namespace Engine {

void Graphic::OnEnabled() {
    if (auto* rect = RectTransform::Of(&transform()))
        rect->parts.graphic = this;
    else
        Log::Error(sceneObject().Path(), ": ", ClassName(), " needs a \"rect\"");
}

void Graphic::OnDisabled() {
    // Another graphic may have taken the place since, and must keep it.
    if (auto* rect = RectTransform::Of(&transform()); rect && rect->parts.graphic == this)
        rect->parts.graphic = nullptr;
}

void RadarImage::Draw(Brush& brush, const Rect& rect) {
    if (!edge)
        edge = Texture::Create(
            4, 1, {255, 255, 255, 0, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255});
    Vector2 middle = rect.Center();
    auto corner = [&](size_t i) {
        float a = 2 * pi * float(i) / float(values.size());
        return middle +
               Vector2{std::sin(a) * rect.width, std::cos(a) * rect.height} * (0.5f * Clamp01(values[i]));
    };
    for (size_t i = 0; i < values.size(); i++) {
        Vector2 a = corner(i), b = corner((i + 1) % values.size()), side = (b - a).Normalized(),
                in = middle - a;
        // The texture coordinate grows by a quarter, one of the four columns, for each pixel
        // inwards. At the rim it is 0.125, the middle of the clear column; one pixel further in it
        // is 0.375, the middle of the first opaque one.
        float deep =
            std::abs(side.x * in.y - side.y * in.x) * brush.scale();  // pixels from the rim to the middle
        brush.Fan(edge, {{middle, {(deep + 0.5f) / 4, 0}}, {a, {0.125f, 0}}, {b, {0.125f, 0}}}, shownColor());
    }
}

}  // namespace Engine
