#pragma once

#include "engine/render/Graphics.h"

namespace Engine {

// Private to this room: the world is drawn into a picture of 16-bit floats whose opacity is the depth. From
// it come glow, the lamps' light in the fog, contact shade, ink and cut edges, the film curve and the colours
// of the night.
class Passes {
public:
    static void Open();
    static void Close();
    // As large as the window; made anew when that changes, after Picture let go of it.
    static Ogre::RenderTarget* scene();
    static bool fits();
    static void Resize();
    // The whole way from there into the window, with the screen effects; quality 0 is for the small scene, of
    // whose sides only a part may be drawn.
    static void Finish(Ogre::Viewport* window, int quality, float part);

    // The first picture of each quality makes what effects need; until then it has to come this way.
    static bool areReady(int quality);

    // For a processor that draws in the low quality: fewer pixels, already finished, that are then enlarged.
    static Ogre::RenderTarget* smallScene();
};

}  // namespace Engine
