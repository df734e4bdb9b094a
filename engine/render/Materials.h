#pragma once

#include "engine/render/Graphics.h"
#include "engine/render/Material.h"

namespace Engine {

// Private to this room: the techniques of each material for the three ways in which pictures are drawn.
class Materials {
public:
    // "full": everything, then the passes after the scene. "calm": without highlights. "plain": finished in one go.
    static const char* const schemes[3];
    static Ogre::MaterialPtr Use(Material* material);  // plain paper when absent
    static void Clear();
};

}  // namespace Engine
