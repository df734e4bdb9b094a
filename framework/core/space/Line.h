#pragma once

#include "engine/math/Vector.h"

namespace Module {
using namespace Engine;

// From one point to another.
struct Line {
    Vector3 from, to;

    float distance() const { return Vector3::Distance(from, to); }
    Vector3 direction() const { return (to - from).Normalized(); }
    Vector3 GetPoint(float distance) const { return from + direction() * distance; }
    void Offset(const Vector3& offset) {
        from += offset;
        to += offset;
    }

    static bool IsParallel(const Line& line1, const Line& line2);  // never for a line without length
    // Whether they cross, and where. Touching at an end is no crossing.
    static bool IsForcus(const Line& line1, const Line& line2, Vector2& crossing);
};

struct Trangle {
    Vector3 a, b, c;

    double area() const;
    Vector3 center() const { return (a + b + c) / 3; }
};

}  // namespace Module
