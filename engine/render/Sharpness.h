#pragma once

#include <chrono>

namespace Engine {

// Private to this room: at the lowest quality, how much of each side of the small picture is drawn. It
// becomes less while a processor that draws can't keep the pace, and whole again once there is time to spare.
class Sharpness {
public:
    static float now();                                // 0.75 to 1
    static void Rests(std::chrono::nanoseconds time);  // there was nothing to do for so long
    static void Follow();                              // another picture begins
};

}  // namespace Engine
