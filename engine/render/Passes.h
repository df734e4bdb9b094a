#pragma once

#include "engine/render/Graphics.h"

namespace Engine {

// Private to this room: the way of the world's picture into the window. At the highest quality it is drawn
// in 16-bit floats whose opacity is the depth, and from that come glow, the lamps' light in the fog, contact
// shade, ink and cut edges, the film curve and the colours of the night. Below, each pixel is finished as it
// is drawn.
class Passes {
public:
    static void Open();
    static void Close();
    // What it is drawn into: as large as the window, and at the lowest quality smaller. Made anew when the
    // window's size changes, after Picture let go of it.
    static Ogre::RenderTarget* scene(int quality);
    static bool fits();
    static void Resize();
    // The whole way from there into the window, with the screen effects. At quality 0 only a part of the
    // scene's sides may be drawn.
    static void Finish(Ogre::Viewport* window, int quality, float part);

    // The first picture of each quality makes what effects need; until then it has to come this way.
    static bool areReady(int quality);
};

}  // namespace Engine
