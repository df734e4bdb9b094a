#pragma once

#include "engine/render/Graphics.h"

namespace Engine {

class Camera;

// Private to this room: moon, fog and lamps, told to the shaders before each picture.
class Night {
public:
    static void Open();
    static void Close();
    static void Tell(const Camera& camera);
    // Lamps on a layer that this camera doesn't see light nothing in its picture.
    static void TellLamps(const Camera& camera, uint32_t layers);
    // The silhouettes that turn around a lantern's light. There from the first call on: the lowest quality
    // never shows them.
    static Ogre::TexturePtr Strip();
};

}  // namespace Engine
