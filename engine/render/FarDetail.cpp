#include "engine/render/FarDetail.h"

#include <OgreLodStrategy.h>
#include <meshoptimizer.h>

#include "engine/render/Renderer.h"

namespace Engine {

// From so many metres on, surfaces may lie so many metres off.
constexpr struct { float from, error; } steps[] = {{6, 0.012f}, {13, 0.03f}, {26, 0.06f}, {45, 0.12f}};
static_assert(FarDetail::levels == std::size(steps) + 1);

size_t FarDetail::LevelAt(float distance) {
    if (Renderer::quality() == 0) distance *= 1.4f;  // its pixels are larger
    size_t level = 0;
    while (level < std::size(steps) && steps[level].from <= distance) level++;
    return level;
}

std::vector<FarDetail::Levels> FarDetail::Of(const Mesh& mesh) {
    size_t corners = 0;
    for (auto& section : mesh.sections) corners += section.indices.size();
    const bool isWorthIt = corners >= 600;
    std::vector<Levels> sections;
    for (auto& section : mesh.sections) {
        auto& triangles = sections.emplace_back();
        triangles.fill({std::shared_ptr<void>(), &section.indices});
        for (size_t level = 1; isWorthIt && level < levels; level++) {
            auto fewer = Fewer(section, level);
            auto& finer = triangles[level - 1];
            triangles[level] = fewer == *finer ? finer : std::make_shared<List>(fewer.begin(), fewer.end());
        }
    }
    return sections;
}

std::vector<uint32_t> FarDetail::Fewer(const MeshSection& section, size_t level) {
    if (section.indices.empty()) return section.indices;
    std::vector<uint32_t> fewer(section.indices.size());
    const float* places = &section.vertices[0].position.x;
    size_t count = section.vertices.size();
    float size = meshopt_simplifyScale(places, count, sizeof(MeshVertex));
    if (size <= 0) return section.indices;
    fewer.resize(meshopt_simplify(fewer.data(), section.indices.data(), section.indices.size(), places, count,
                                  sizeof(MeshVertex), 0, steps[level - 1].error / size, 0, nullptr));
    return fewer;
}

Ogre::IndexData* FarDetail::Send(std::vector<uint32_t> indices, Ogre::HardwareIndexBuffer::IndexType type) {
    if (indices.empty()) indices = {0, 1, 1};  // OGRE wants something in every list, and more than one corner
    for (size_t i = 0; i + 2 < indices.size(); i += 3)
        std::swap(indices[i + 1], indices[i + 2]);  // mirrored, a triangle runs the other way round
    auto* data = OGRE_NEW Ogre::IndexData;
    data->indexCount = indices.size();
    data->indexBuffer = Ogre::HardwareBufferManager::getSingleton().createIndexBuffer(
        type, indices.size(), Ogre::HardwareBuffer::HBU_STATIC);
    Ogre::HardwareBufferLockGuard lock(data->indexBuffer, Ogre::HardwareBuffer::HBL_DISCARD);
    if (type == Ogre::HardwareIndexBuffer::IT_16BIT)
        std::copy(indices.begin(), indices.end(), static_cast<uint16_t*>(lock.pData));
    else
        std::copy(indices.begin(), indices.end(), static_cast<uint32_t*>(lock.pData));
    return data;
}

void FarDetail::Add(Ogre::Mesh& drawn, const std::vector<Levels>& sections) {
    if (std::all_of(sections.begin(), sections.end(),
                    [](auto& section) { return section[0] == section.back(); }))
        return;
    drawn._setLodInfo(Ogre::ushort(levels));
    for (Ogre::ushort level = 1; level < levels; level++) {
        Ogre::MeshLodUsage usage;
        usage.userValue = steps[level - 1].from;
        usage.value = drawn.getLodStrategy()->transformUserValue(usage.userValue);
        drawn._setLodUsage(level, usage);
        for (Ogre::ushort i = 0; i < sections.size(); i++)
            drawn._setSubMeshLodFaceList(
                i, level, Send(*sections[i][level], drawn.getSubMesh(i)->indexData->indexBuffer->getType()));
    }
}

}  // namespace Engine
