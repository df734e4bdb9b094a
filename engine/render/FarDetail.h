#pragma once

#include "engine/asset/Mesh.h"
#include "engine/render/Graphics.h"

namespace Engine {

// Private to this room: fewer triangles for what is farther away, the same vertices between them. What is
// left out would be smaller than a pixel.
class FarDetail {
public:
    static constexpr size_t levels = 5;
    static size_t LevelAt(float distance);
    // Whether a mesh has more levels than the first.
    static bool IsWorthIt(const Mesh& mesh);
    static std::vector<uint32_t> Triangles(const MeshSection& section, size_t level);
    // To the card, mirrored.
    static Ogre::IndexData* Send(std::vector<uint32_t> corners, Ogre::HardwareIndexBuffer::IndexType type);

    static void Add(Ogre::Mesh& drawn, const Mesh& mesh);
};

}  // namespace Engine
