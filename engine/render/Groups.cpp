#include "engine/render/Groups.h"

namespace Engine {

constexpr float cellSize = 2;     // metres
constexpr size_t fewest = 12;     // triangles that are worth a group of their own
constexpr float sideSteps = 127;  // of a side's numbers

Groups::Groups(const std::vector<Ogre::Vector3>& places, const std::vector<uint32_t>& corners,
               bool bothSides) {
    struct Triangle {
        uint32_t cell, first;
        Ogre::Vector3 normal;
    };
    std::vector<Triangle> triangles;
    for (uint32_t i = 0; i + 2 < corners.size(); i += 3) {
        auto &a = places[corners[i]], &b = places[corners[i + 1]], &c = places[corners[i + 2]];
        Ogre::Vector3 normal = (b - a).crossProduct(c - a).normalisedCopy();
        if (normal == Ogre::Vector3::ZERO) continue;
        uint32_t cell = 0;
        for (int axis : {0, 2, 1}) cell = cell << 7 | (uint32_t(int(std::floor(a[axis] / cellSize))) & 127);
        triangles.push_back({cell, i, normal});
    }
    std::stable_sort(triangles.begin(), triangles.end(), [](auto& a, auto& b) { return a.cell < b.cell; });

    std::vector<uint32_t> sorted;
    sorted.reserve(triangles.size() * 3);
    if (!bothSides) sides.reserve(triangles.size());
    for (size_t from = 0, to = 0; from < triangles.size(); from = to) {
        auto& group = groups.emplace_back(Group{{}, uint32_t(from), 0});
        for (; to < triangles.size(); to++) {
            if (to - from >= fewest && triangles[to].cell != triangles[to - 1].cell) break;
            for (size_t corner = 0; corner < 3; corner++) {
                sorted.push_back(corners[triangles[to].first + corner]);
                group.around.merge(places[sorted.back()]);
            }
        }
        group.count = uint32_t(to - from);
        const Ogre::Vector3 middle = group.around.getCenter();
        const float radius = group.around.getHalfSize().length();
        auto part = [](float x) { return int8_t(std::lround(x * sideSteps)); };
        for (size_t i = from; i < to && !bothSides; i++) {
            const Ogre::Vector3& n = triangles[i].normal;
            float ahead = n.dotProduct(places[sorted[i * 3]] - middle) / radius;
            sides.push_back({part(n.x), part(n.y), part(n.z), part(ahead)});
        }
    }
    groups.shrink_to_fit();
    if (places.size() <= 65536)
        all = std::vector<uint16_t>(sorted.begin(), sorted.end());
    else
        all = std::move(sorted);
}

void Groups::Choose(const Ogre::Camera& camera, uint32_t first, std::vector<uint32_t>& corners) const {
    const bool allSides = sides.empty() || camera.getProjectionType() != Ogre::PT_PERSPECTIVE;
    for (auto& group : groups) {
        if (groups.size() > 1 && !camera.isVisible(group.around)) continue;
        const Ogre::Vector3 to = camera.getDerivedPosition() - group.around.getCenter();
        const float radius = group.around.getHalfSize().length();
        // One that is seen from its very edge may come out as little below nothing, by rounding.
        const float least = -(std::abs(to.x) + std::abs(to.y) + std::abs(to.z) + radius) / 2;
        auto isSeen = [&](const Side& side) {
            return float(side.x) * to.x + float(side.y) * to.y + float(side.z) * to.z -
                       float(side.ahead) * radius >=
                   least;
        };
        size_t size = corners.size();
        corners.resize(size + group.count * 3);
        std::visit(
            [&](auto& numbers) {
                for (size_t i = group.first; i < group.first + group.count; i++) {
                    for (size_t k = 0; k < 3; k++) corners[size + k] = first + numbers[i * 3 + k];
                    if (allSides || isSeen(sides[i])) size += 3;
                }
            },
            all);
        corners.resize(size);
    }
}

}  // namespace Engine
