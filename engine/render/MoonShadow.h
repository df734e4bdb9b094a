#pragma once

#include "engine/render/Graphics.h"

namespace Engine {

// Private to this room: which places the moon reaches. For each ray of moonlight the map keeps the height of
// the highest thing that it meets: what lies lower is in shade. The map is a floor of tiles that goes on at
// its edges, so that walking about only draws the tiles that come into reach, a few in each picture.
class MoonShadow {
public:
    static void Open();
    static void Close();
    static void Update(const Vector3& eye);
    // Something that casts a shadow came, went or moved here.
    static void Touch(const Ogre::AxisAlignedBox& where);
    static Ogre::Vector4 drawnPart();  // of the map, for the shaders
};

}  // namespace Engine
