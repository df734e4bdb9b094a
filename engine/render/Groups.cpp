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

    all.reserve(order.size() * 3);
    Group group{{}, Ogre::Vector3(1), Ogre::Vector3(-1), 0, 0, 0};
    for (size_t i = 0; i < order.size(); i++) {
        all.insert(all.end(), &corners[order[i].second], &corners[order[i].second] + 3);
        group.count += 3;
        bool isLast = i + 1 == order.size();
        if (!isLast && (order[i].first == order[i + 1].first || group.count < fewest * 3)) continue;
        Close(group, places, bothSides);
        groups.push_back(group);
        group = {{}, Ogre::Vector3(1), Ogre::Vector3(-1), 0, all.size(), 0};
    }
}

void Groups::Close(Group& group, const std::vector<Ogre::Vector3>& places, bool bothSides) {
    for (size_t i = 0; i < group.count; i++) group.around.merge(places[all[group.first + i]]);
    group.behind = 1e9f;
    const Ogre::Vector3 middle = group.around.getCenter();
    for (size_t i = 0; i < group.count; i += 3) {
        const uint32_t* corners = &all[group.first + i];
        Ogre::Vector3 normal = NormalOf(places, corners);
        group.leastFacing.makeFloor(normal);
        group.mostFacing.makeCeil(normal);
        group.behind = std::min(group.behind, normal.dotProduct(places[corners[0]] - middle));
    }
    if (bothSides) group.behind = -1e9f;
}

void Groups::Choose(const Ogre::Camera& camera, std::vector<uint32_t>& corners) const {
    const Ogre::Vector3& eye = camera.getDerivedPosition();
    const bool hasEye = camera.getProjectionType() == Ogre::PT_PERSPECTIVE;
    for (auto& group : groups) {
        if (hasEye) {
            Ogre::Vector3 to = eye - group.around.getCenter(), farthest = to * group.leastFacing;
            farthest.makeCeil(to * group.mostFacing);
            if (farthest.x + farthest.y + farthest.z <= group.behind) continue;
        }
        if (groups.size() > 1 && !camera.isVisible(group.around)) continue;
        corners.insert(corners.end(), &all[group.first], &all[group.first] + group.count);
    }
}

}  // namespace Engine
