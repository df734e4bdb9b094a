#pragma once

#include <cstdint>
#include <vector>

#include "engine/render/Texture.h"

namespace Engine {

// What the canvases hand to the renderer each frame: textured triangles in pixels, over the finished picture.
struct OverlayVertex {
    Vector2 position;  // pixels, from the top left
    Vector2 uv;
    Color color;
};

struct OverlayBatch {
    enum class Blend { Normal, Additive };
    Pin<Texture> texture;  // absent: plain colour
    Blend blend = Blend::Normal;
    Rect clip;  // pixels, from the top left; nothing outside is drawn; empty: the whole screen
    std::vector<OverlayVertex> vertices;
    std::vector<uint32_t> indices;
};

}  // namespace Engine
