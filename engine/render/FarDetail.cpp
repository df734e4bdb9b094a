#include "engine/render/FarDetail.h"

#include <OgreLodStrategy.h>
#include <meshoptimizer.h>

#include <algorithm>
#include <numeric>

#include "engine/render/Renderer.h"

namespace Engine {

// From so many metres on, surfaces may lie so many metres off, and of what is slender so much has to be left.
constexpr struct {
    float from, error, left;
} steps[] = {{6, 0.012f, 0.7f}, {13, 0.03f, 0.5f}, {26, 0.06f, 0.5f}, {45, 0.12f, 0.5f}};
static_assert(FarDetail::levels == std::size(steps) + 1);

size_t FarDetail::LevelAt(float distance) {
    if (Renderer::quality() == 0) distance *= 1.4f;  // its pixels are larger
    size_t level = 0;
    while (level < std::size(steps) && steps[level].from <= distance) level++;
    return level;
}

namespace {

// What hangs together in a section: a lantern's paper, its cord. Each has the number of its first vertex.
class Pieces {
public:
    explicit Pieces(const MeshSection& all)
        : section(all), pieceOf(all.vertices.size()), length(pieceOf.size()) {
        std::iota(pieceOf.begin(), pieceOf.end(), 0);
        for (size_t i = 0; i < all.indices.size(); i++) {
            auto [low, high] = std::minmax({First(all.indices[i]), First(all.indices[i - i % 3])});
            pieceOf[high] = low;
        }
        for (uint32_t vertex = 0; vertex < pieceOf.size(); vertex++) {
            uint32_t piece = pieceOf[vertex] = First(vertex);
            length[piece] = std::max(length[piece], Vector3::Distance(Place(vertex), Place(piece)));
        }
        surface = SurfaceOf(all.indices);
    }

    // Cords, fingers and poles fall apart, or go altogether, while they are still wider than a pixel. Others
    // get flat, with two thirds of a rod's surface, and aren't seen from the edge. So what would have less
    // than the part "least" of its surface stays as it is from nearer.
    std::vector<uint32_t> KeepSlender(const std::vector<uint32_t>& fewer, const std::vector<uint32_t>& finer,
                                      float pixel, float least) const {
        auto left = SurfaceOf(fewer);
        auto isLost = [&](uint32_t piece) {
            float width = surface[piece] / (3 * length[piece]);  // as a rod has it
            bool isSlender = width < length[piece] / 4;
            return isSlender && width > pixel && left[piece] < surface[piece] * least;
        };
        std::vector<uint32_t> kept;
        auto add = [&](const std::vector<uint32_t>& triangles, bool lost) {
            for (size_t i = 0; i + 2 < triangles.size(); i += 3)
                if (isLost(pieceOf[triangles[i]]) == lost)
                    kept.insert(kept.end(), &triangles[i], &triangles[i] + 3);
        };
        add(fewer, false);
        add(finer, true);
        return kept;
    }

private:
    const Vector3& Place(uint32_t vertex) const { return section.vertices[vertex].position; }

    uint32_t First(uint32_t vertex) {
        while (pieceOf[vertex] != vertex) vertex = pieceOf[vertex] = pieceOf[pieceOf[vertex]];
        return vertex;
    }

    std::vector<float> SurfaceOf(const std::vector<uint32_t>& triangles) const {
        std::vector<float> sum(pieceOf.size());
        for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
            const Vector3& a = Place(triangles[i]);
            sum[pieceOf[triangles[i]]] +=
                Vector3::Cross(Place(triangles[i + 1]) - a, Place(triangles[i + 2]) - a).Length() / 2;
        }
        return sum;
    }

    const MeshSection& section;
    std::vector<uint32_t> pieceOf;  // each vertex
    std::vector<float> length, surface;
};

}  // namespace

std::vector<FarDetail::Levels> FarDetail::Of(const Mesh& mesh) {
    size_t corners = 0;
    for (auto& section : mesh.sections) corners += section.indices.size();
    const bool isWorthIt = corners >= 600;
    std::vector<Levels> sections;
    for (auto& section : mesh.sections) {
        auto& triangles = sections.emplace_back();
        triangles.fill({std::shared_ptr<void>(), &section.indices});
        if (!isWorthIt) continue;
        const Pieces pieces(section);
        for (size_t level = 1; level < levels; level++) {
            auto& finer = triangles[level - 1];
            auto& step = steps[level - 1];
            const float pixel = step.error * 0.7f;  // as wide as one is there
            auto fewer = pieces.KeepSlender(Fewer(section, level), *finer, pixel, step.left);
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
