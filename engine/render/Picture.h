#pragma once

#include "engine/render/Graphics.h"

namespace Engine {

class Camera;

// Private to this room: what the cameras see, in the window and in render textures.
class Picture {
public:
    // Everything that is to be seen in the window or shown by it, but the canvases; quality 0 to 2. False
    // when no camera looks into the window. Of the small scene's sides only a part may be drawn.
    static bool Draw(int quality, float part = 1);
    static void Forget(Camera& camera);
    static void Clear();
    static int batches();  // of the window's part of the last picture
};

}  // namespace Engine
