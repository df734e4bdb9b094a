/*
 * Tells whether two lines are parallel or cross, and measures triangles. The crossing test works
 * in space and rules out pairs step by step: not in one plane, parallel, ranges apart, ends on one
 * side. Only what passes gets a point computed, of which x and y are handed out.
 */
#include "framework/core/space/Line.h"

#include <algorithm>

namespace Module {

constexpr float flat = 0.000001f;

bool Line::IsParallel(const Line& line1, const Line& line2) {
    if (line1.from == line1.to || line2.from == line2.to) return false;
    return line1.direction() == line2.direction() || line1.direction() == -line2.direction();
}

static bool Apart(const Line& a, const Line& b, float Vector3::*axis) {
    auto [lowA, highA] = std::minmax(a.from.*axis, a.to.*axis);
    auto [lowB, highB] = std::minmax(b.from.*axis, b.to.*axis);
    // Strict comparisons: ranges that merely touch are not apart, and the later tests decide.
    return lowA > highB || highA < lowB;
}

bool Line::IsForcus(const Line& line1, const Line& line2, Vector2& crossing) {
    auto dot = Vector3::Dot;
    auto cross = Vector3::Cross;
    // Cleared first, so each refusal below leaves zero behind.
    crossing = {};
    const Vector3 &p = line1.from, &q = line2.from;
    Vector3 r = line1.to - p, s = line2.to - q, w = p - q, plane = cross(s, r);
    // This product is the volume spanned by both directions and the gap between the starts; it is
    // 0 when all lie in one plane.
    if (std::fabs(dot(cross(w, s), r)) > flat) return false;  // they pass each other
    if (plane.SquaredLength() <= flat) return false;          // parallel
    for (auto axis : {&Vector3::x, &Vector3::y, &Vector3::z})
        if (Apart(line1, line2, axis)) return false;
    // Each has its ends on both sides of the other.
    if (dot(cross(q - p, r), cross(r, line2.to - p)) <= 0 || dot(cross(w, s), cross(s, line1.to - q)) <= 0)
        return false;
    // The factor is the part of line1 up to the crossing. For (0, 0) to (4, 0) and (1, -1) to (1,
    // 1) it is 16 / 64 = 0.25, which gives (1, 0). The parallel test above keeps the divisor from
    // being 0.
    Vector3 point = p + r * (dot(cross(w, s), plane) / plane.SquaredLength());
    crossing = {point.x, point.y};
    return true;
}

// Heron's formula: sides 3, 4 and 5 give s = 6 and the root of 6 * 3 * 2 * 1, which is 6.
double Trangle::area() const {
    double ab = Vector3::Distance(a, b), ac = Vector3::Distance(a, c), bc = Vector3::Distance(b, c);
    double s = (ab + ac + bc) / 2;
    return std::sqrt(
        std::max(0.0, s * (s - ab) * (s - ac) * (s - bc)));  // rounding may take a flat one below 0
}

}  // namespace Module
