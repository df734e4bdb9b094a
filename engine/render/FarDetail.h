#pragma once

#include <array>

#include "engine/asset/Mesh.h"
#include "engine/render/Graphics.h"

namespace Engine {

// Private to this room: fewer triangles for what is farther away, the same vertices between them. What is
// left out would be smaller than a pixel.
class FarDetail {
public:
    static constexpr size_t levels = 5;
    static size_t LevelAt(float distance);
    using Levels = std::array<std::vector<uint32_t>, levels>;  // of a section, the finest first
    // Of each section. Small meshes have the same for all distances.
    static std::vector<Levels> Of(const Mesh& mesh);
    // To the card, mirrored.
    static Ogre::IndexData* Send(std::vector<uint32_t> corners, Ogre::HardwareIndexBuffer::IndexType type);

    static void Add(Ogre::Mesh& drawn, const std::vector<Levels>& sections);

private:
    static std::vector<uint32_t> Triangles(const MeshSection& section, size_t level);
};

}  // namespace Engine
