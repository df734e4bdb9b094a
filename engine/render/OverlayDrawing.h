#pragma once

#include "engine/render/Graphics.h"
#include "engine/render/Overlay.h"

namespace Engine {

// Private to this room: lays the canvases' triangles over the picture.
class OverlayDrawing {
public:
    static void Open();
    static void Close();
    static void Draw(const std::vector<OverlayBatch>& batches, Ogre::Viewport* viewport);
};

}  // namespace Engine
