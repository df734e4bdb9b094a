#pragma once

#include "engine/asset/Mesh.h"
#include "engine/render/Graphics.h"

namespace Engine {

// Private to this room: fewer triangles for what is farther away, the same vertices between them. What is
// left out would be smaller than a pixel.
class FarDetail {
public:
    static void Add(Ogre::Mesh& drawn, const Mesh& mesh);
};

}  // namespace Engine
