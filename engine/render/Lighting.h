#pragma once

#include "engine/render/Graphics.h"

namespace Engine {

// Private to this room: which lamps shine where, square by square of the ground. Shaders look there for each
// pixel, so all that is made of one material can be drawn in one go, whichever lamps it has around it.
class Lighting {
public:
    static constexpr int across = 56, mostLamps = 8;  // squares; in each
    static constexpr float squareSize = 2;            // metres

    static void Begin(const Ogre::Vector3& eye, const Ogre::Vector3& forward);
    static void Add(size_t number, const Ogre::Vector3& at, const Ogre::Vector3& colour, float range,
                    float core);
    static void Tell();
};

}  // namespace Engine
