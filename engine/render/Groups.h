#pragma once

#include <variant>

#include "engine/render/Graphics.h"

namespace Engine {

// Private to this room: the triangles of something large in groups that lie together. A picture is handed
// only the groups in sight, and of them no triangle that turns its back.
class Groups {
public:
    // Three corners for each triangle, seen when they run counter-clockwise.
    Groups(const std::vector<Ogre::Vector3>& places, const std::vector<uint32_t>& corners, bool bothSides);
    // Their corners are counted from the first one.
    void Choose(const Ogre::Camera& camera, uint32_t first, std::vector<uint32_t>& corners) const;

private:
    struct Group {
        Ogre::AxisAlignedBox around;
        uint32_t first, count;  // triangles
    };
    struct Side {        // of a triangle
        int8_t x, y, z;  // its normal
        int8_t ahead;    // of the group's middle, along the normal; 127 are its radius
    };

    std::variant<std::vector<uint16_t>, std::vector<uint32_t>> all;  // corners
    std::vector<Side> sides;                                         // none when both are seen
    std::vector<Group> groups;
};

}  // namespace Engine
