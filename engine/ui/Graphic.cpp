#include "engine/ui/Graphic.h"

#include <cmath>

#include "engine/math/Scalar.h"
#include "engine/object/Log.h"
#include "engine/object/SceneObject.h"

namespace Engine {

void Graphic::OnEnabled() {
    if (auto* rect = RectTransform::Of(&transform())) rect->parts.graphic = this;
    else Log::Error(sceneObject().Path(), ": ", ClassName(), " needs a \"rect\"");
}

void Graphic::OnDisabled() {
    if (auto* rect = RectTransform::Of(&transform()); rect && rect->parts.graphic == this) rect->parts.graphic = nullptr;
}

void RadarImage::Draw(Brush& brush, const Rect& rect) {
    auto corner = [&](size_t i) {
        float a = 2 * pi * float(i) / float(values.size());
        return Brush::Corner{rect.Center() + Vector2{std::sin(a) * rect.width, std::cos(a) * rect.height} * (0.5f * Clamp01(values[i])), {0, 0}};
    };
    for (size_t i = 0; i < values.size(); i++) brush.Fan({}, {{rect.Center(), {}}, corner(i), corner((i + 1) % values.size())}, color);
}

}  // namespace Engine
