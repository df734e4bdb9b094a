#pragma once

#include <variant>

#include "engine/render/Graphics.h"

namespace Engine {

// Private to this room: the triangles of something large in groups that lie together and face the same way.
// A picture is handed only those groups that lie in sight and don't turn their back.
class Groups {
public:
    // Three corners for each triangle, seen when they run counter-clockwise.
    Groups(const std::vector<Ogre::Vector3>& places, const std::vector<uint32_t>& corners, bool bothSides);
    // Their corners are counted from the first one.
    void Choose(const Ogre::Camera& camera, uint32_t first, std::vector<uint32_t>& corners) const;

private:
    struct Group {
        Ogre::AxisAlignedBox around;
        Ogre::Vector3 leastFacing, mostFacing;  // of its normals
        float behind;                           // all planes lie at least so far along their normal
        uint32_t first, count;
    };
    static Group Around(const std::vector<Ogre::Vector3>& places, const uint32_t* corners, uint32_t count,
                        bool bothSides);

    std::variant<std::vector<uint16_t>, std::vector<uint32_t>> all;  // corners
    std::vector<Group> groups;
};

}  // namespace Engine
