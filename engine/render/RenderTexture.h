#pragma once

#include <algorithm>

#include "engine/render/Texture.h"

namespace Engine {

// A picture that a camera draws, and that canvases and materials show:
//   {"class": "RenderTexture", "size": [512, 512]}
class RenderTexture : public Texture {
    LAMPLIT_OBJECT(RenderTexture, (Asset), size, transparent)

public:
    Vector2 size{512, 512};
    bool transparent = true;  // only the things themselves, no sky

    int width() const override { return std::clamp(int(size.x), 1, 4096); }
    int height() const override { return std::clamp(int(size.y), 1, 4096); }
};

}  // namespace Engine
