#include "engine/render/Groups.h"

namespace Engine {

constexpr float cellSize = 4;  // metres
constexpr size_t fewest = 12;  // triangles that are worth a group of their own

static Ogre::Vector3 NormalOf(const std::vector<Ogre::Vector3>& places, const uint32_t* corners) {
    auto &a = places[corners[0]], &b = places[corners[1]], &c = places[corners[2]];
    return (b - a).crossProduct(c - a).normalisedCopy();
}

Groups::Groups(const std::vector<Ogre::Vector3>& places, const std::vector<uint32_t>& corners,
               bool bothSides) {
    // In the order of their cell, then of the way they face.
    std::vector<std::pair<uint32_t, uint32_t>> order;
    for (uint32_t i = 0; i + 2 < corners.size(); i += 3) {
        Ogre::Vector3 at = places[corners[i]] / cellSize, normal = NormalOf(places, &corners[i]);
        if (normal == Ogre::Vector3::ZERO) continue;
        uint32_t key = 0;
        for (int axis : {0, 2, 1}) key = key << 7 | (uint32_t(int(std::floor(at[axis]))) & 127);
        for (int axis : {0, 1, 2}) key = key * 3 + (normal[axis] > 0.4f ? 2 : normal[axis] < -0.4f ? 0 : 1);
        order.push_back({key, i});
    }
    std::sort(order.begin(), order.end());

    std::vector<uint32_t> sorted;
    sorted.reserve(order.size() * 3);
    uint32_t first = 0;
    for (size_t i = 0; i < order.size(); i++) {
        sorted.insert(sorted.end(), &corners[order[i].second], &corners[order[i].second] + 3);
        uint32_t count = uint32_t(sorted.size()) - first;
        bool isLast = i + 1 == order.size();
        if (!isLast && (order[i].first == order[i + 1].first || count < fewest * 3)) continue;
        groups.push_back(Around(places, &sorted[first], count, bothSides));
        groups.back().first = std::exchange(first, first + count);
    }
    groups.shrink_to_fit();
    if (places.size() <= 65536)
        all = std::vector<uint16_t>(sorted.begin(), sorted.end());
    else
        all = std::move(sorted);
}

Groups::Group Groups::Around(const std::vector<Ogre::Vector3>& places, const uint32_t* corners,
                             uint32_t count, bool bothSides) {
    Group group{{}, Ogre::Vector3(1), Ogre::Vector3(-1), bothSides ? -1e9f : 1e9f, 0, count};
    for (uint32_t i = 0; i < count; i++) group.around.merge(places[corners[i]]);
    const Ogre::Vector3 middle = group.around.getCenter();
    for (uint32_t i = 0; i < count; i += 3) {
        Ogre::Vector3 normal = NormalOf(places, corners + i);
        group.leastFacing.makeFloor(normal);
        group.mostFacing.makeCeil(normal);
        group.behind = std::min(group.behind, normal.dotProduct(places[corners[i]] - middle));
    }
    return group;
}

void Groups::Choose(const Ogre::Camera& camera, uint32_t first, std::vector<uint32_t>& corners) const {
    const Ogre::Vector3& eye = camera.getDerivedPosition();
    const bool hasEye = camera.getProjectionType() == Ogre::PT_PERSPECTIVE;
    for (auto& group : groups) {
        if (hasEye) {
            Ogre::Vector3 to = eye - group.around.getCenter(), farthest = to * group.leastFacing;
            farthest.makeCeil(to * group.mostFacing);
            if (farthest.x + farthest.y + farthest.z <= group.behind) continue;
        }
        if (groups.size() > 1 && !camera.isVisible(group.around)) continue;
        std::visit(
            [&](auto& all) {
                const size_t size = corners.size();
                corners.resize(size + group.count);
                for (size_t i = 0; i < group.count; i++) corners[size + i] = first + all[group.first + i];
            },
            all);
    }
}

}  // namespace Engine
