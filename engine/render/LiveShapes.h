#pragma once

#include "engine/render/Graphics.h"

namespace Engine {

class Camera;

// Private to this room: the triangles that live renderers, debug lines and, in the low quality, the lamps'
// halos lay anew for each camera. What shares a material and a layer is one batch.
class LiveShapes {
public:
    static void Lay(const Camera& camera, uint32_t layers, bool halos);
    static void Clear();
};

}  // namespace Engine
