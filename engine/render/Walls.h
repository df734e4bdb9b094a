#pragma once

#include "engine/render/Graphics.h"

namespace Engine {

// Private to this room: what lies wholly behind walls is not drawn. The large triangles of solid things are
// laid into a small picture of distances in main memory, where the box around each thing is looked up.
class Walls {
public:
    struct Triangle {
        Ogre::Vector3 corners[3];  // seen when they run counter-clockwise
        bool bothSides;
        int beyond[3] = {-1, -1, -1};  // the triangle that goes on across from each corner
    };
    using Triangles = std::vector<Triangle>;
    // Those of a mesh's section that are large enough to be worth it.
    static void Collect(const std::vector<Ogre::Vector3>& places, const std::vector<uint32_t>& indices,
                        bool bothSides, Triangles& into);
    // Once all are collected: where one ends, another may go on.
    static void Join(Triangles& triangles);

    static void Begin(const Ogre::Camera& camera);  // a new picture
    static void Add(const Triangles& triangles, const Ogre::Affine3& at = Ogre::Affine3::IDENTITY);
    static bool Hide(const Ogre::AxisAlignedBox& box);
};

}  // namespace Engine
