#pragma once

#include "engine/asset/Mesh.h"
#include "engine/render/Graphics.h"

namespace Engine {

// Private to this room: a corner as the card gets it. Whatever is drawn by the same shader has such corners,
// or the driver would make the shader once more for each kind.
struct Corner {
    float x, y, z;
    int8_t normal[4];
    float u, v;
    MeshTint tint;

    Corner(const Ogre::Vector3& place, const Ogre::Vector3& n, Vector2 uv, MeshTint tint)
        : x(place.x), y(place.y), z(place.z), u(uv.x), v(uv.y), tint(tint) {
        auto part = [](float x) { return int8_t(std::lround(x * 127)); };
        normal[0] = part(n.x), normal[1] = part(n.y), normal[2] = part(n.z), normal[3] = 0;
    }

    // Those that are there already stay.
    static void MakeRoom(size_t count, Ogre::VertexData& in,
                         Ogre::HardwareBuffer::Usage usage = Ogre::HardwareBuffer::HBU_STATIC_WRITE_ONLY);
    static void Send(const std::vector<Corner>& corners, Ogre::VertexData& to, size_t first = 0);
};

}  // namespace Engine
