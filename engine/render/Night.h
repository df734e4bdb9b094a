#pragma once

#include "engine/render/Graphics.h"

namespace Engine {

class Camera;

// Private to this room: moon, fog, lamps and the moon's shadow, told to the shaders before each picture.
class Night {
public:
    static void Open();
    static void Close();
    static void Tell(const Camera& camera);
    static void TellLamps(const Vector3& eye, const Vector3& forward);
    static void DrawShadow(const Vector3& around);

private:
    static void MakeSky();
};

}  // namespace Engine
