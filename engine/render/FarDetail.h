#pragma once

#include <array>
#include <memory>

#include "engine/asset/Mesh.h"
#include "engine/render/Graphics.h"

namespace Engine {

// Private to this room: fewer triangles for what is farther away, the same vertices between them. What is
// left out would be smaller than a pixel.
class FarDetail {
public:
    static constexpr size_t levels = 5;
    static size_t LevelAt(float distance);
    using List = const std::vector<uint32_t>;
    // Of a section, the finest first, which is the mesh's own list. Equal ones are kept once.
    using Levels = std::array<std::shared_ptr<List>, levels>;
    // Of each section. Small meshes have the same for all distances.
    static std::vector<Levels> Of(const Mesh& mesh);
    // To the card, mirrored.
    static Ogre::IndexData* Send(std::vector<uint32_t> corners, Ogre::HardwareIndexBuffer::IndexType type);

    static void Add(Ogre::Mesh& drawn, const std::vector<Levels>& sections);

private:
    static std::vector<uint32_t> Fewer(const MeshSection& section, size_t level);
};

}  // namespace Engine
