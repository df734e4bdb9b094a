#pragma once

#include "engine/render/Texture.h"

namespace Engine {

// A picture that a camera draws, and that canvases and materials show. {"class": "RenderTexture", "size": [512, 512]}
class RenderTexture : public Texture {
    LAMPLIT_OBJECT(RenderTexture, (Asset), size, transparent)

public:
    Vector2 size{512, 512};
    bool transparent = true;
};

}  // namespace Engine
