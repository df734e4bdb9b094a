#pragma once

#include <string>

#include "engine/render/Graphics.h"

namespace Engine {

class Camera;

// Private to this room: one camera's way into the window or a render texture, with the passes after the scene.
class Picture {
public:
    static void MakePasses();  // once, before the first picture
    // Draws what the camera sees; quality 0 to 2.
    static void Draw(Camera& camera, int quality);
    static void Forget(Camera& camera);
    static void Clear();
    static void Resized();
};

}  // namespace Engine
