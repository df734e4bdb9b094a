#pragma once

#include <vector>

#include "engine/math/Shapes.h"

namespace Engine {

// Lines drawn into the world for developers.
class DebugLines {
public:
    struct Line {
        Vector3 from, to;
        Color color;
        double until;  // unscaled seconds since the start
    };
    // Without a duration, for one frame.
    static void Draw(const Vector3& from, const Vector3& to, const Color& color = {}, float seconds = 0);
    static const std::vector<Line>& all();  // those still to be seen
    static void Clear();
};

}  // namespace Engine
