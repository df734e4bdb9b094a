/*
 * Answers questions about points, rectangles, matrices, turned boxes and meshes, and keeps no
 * state between calls. Those about a player and a target first bring the target down to the
 * player's plane. Those about a side of a rectangle turn it into a line at z 0 and leave the
 * crossing test to Line.
 */
#include "framework/core/space/ExtendGeometry.h"

#include <algorithm>

#include "engine/asset/Mesh.h"
#include "engine/object/Transform.h"
#include "framework/core/objects/Tools.h"

namespace Module::ExtendUtil {

// Expects from to be no greater than to. A NaN fails both comparisons and comes back unchanged.
static float Limited(float value, float from, float to) {
    return value < from ? from : value > to ? to : value;
}

Vector3 Clamp(const Vector3& v, const Vector3& from, const Vector3& to) {
    return {Limited(v.x, from.x, to.x), Limited(v.y, from.y, to.y), Limited(v.z, from.z, to.z)};
}

Vector2 Clamp(Vector2 v, Vector2 from, Vector2 to) {
    return {Limited(v.x, from.x, to.x), Limited(v.y, from.y, to.y)};
}

// Moves the target along the world's vertical onto the plane through the player's position, with
// the player's up as its normal. On tilted ground this is not the nearest point of that plane.
static Vector3 FootPoint(const Transform& player, const Vector3& target) {
    return Tools::GetIntersectWithLineAndPlane(target, -Vector3::up, player.up(), player.position());
}

float DistanceToTarget(const Transform& player, const Vector3& target) {
    return Distance(player.position(), FootPoint(player, target));
}

bool IsForward2Target(const Transform& player, const Vector3& target) {
    // A foot point at the player's own position gives 0 and so counts as forward too.
    return Vector3::Dot(FootPoint(player, target) - player.position(), player.forward()) >= 0;
}

// The lines run towards the larger coordinate: for corners (0, 0) and (4, 2), Right goes from (4,
// 0) to (4, 2).
Line GetBounds(const Rect& rectangle, Direction2D side) {
    Vector2 min = rectangle.Min(), max = rectangle.Max();
    switch (side) {
        case Direction2D::Up:
            return {{min.x, max.y, 0}, {max.x, max.y, 0}};
        case Direction2D::Right:
            return {{max.x, min.y, 0}, {max.x, max.y, 0}};
        case Direction2D::Down:
            return {{min.x, min.y, 0}, {max.x, min.y, 0}};
        case Direction2D::Left:
            return {{min.x, min.y, 0}, {min.x, max.y, 0}};
    }
    return {};
}

bool Intersect(const Rect& rectangle, const Vector2& from, const Vector2& to, Direction2D side,
               Vector2& crossing) {
    // A way that ends exactly on the side does not cross it, and crossing is then set to zero, not
    // left as it was.
    return Line::IsForcus({ToVector3(from), ToVector3(to)}, GetBounds(rectangle, side), crossing);
}

float SharedArea(const Rect& a, const Rect& b) {
    // The smaller of the upper ends minus the larger of the lower ends: 0 to 4 and 3 to 6 share 4
    // - 3 = 1. It is negative when there is a gap.
    float width = std::min(a.Max().x, b.Max().x) - std::max(a.x, b.x),
          height = std::min(a.Max().y, b.Max().y) - std::max(a.y, b.y);
    // Cut off before multiplying, because gaps of -1 and -2 on the two axes would otherwise make
    // an area of 2.
    return std::max(width, 0.0f) * std::max(height, 0.0f);
}

Quaternion GetRotation(const Matrix& matrix) {
    auto& m = matrix.m;
    // The third column serves as forward and the second as up.
    return Quaternion::LookRotation({m[0][2], m[1][2], m[2][2]}, {m[0][1], m[1][1], m[2][1]});
}

Vector3 GetScale(const Matrix& matrix) {
    auto row = [&](int i) { return Vector3{matrix.m[i][0], matrix.m[i][1], matrix.m[i][2]}.Length(); };
    return {row(0), row(1), row(2)};
}

bool ContainPoint(const Bounds& box, const Vector3& point, const Quaternion& rotation) {
    // Turns the point back instead of turning the box. The centre is already subtracted, so the
    // box to test against sits at the origin.
    return Bounds{{}, box.size}.Contains(rotation.Inverse() * (point - box.center));
}

std::vector<Trangle> GetTrangles(const Mesh& mesh) {
    std::vector<Trangle> found;
    for (auto& section : mesh.sections) {
        // Indices count within the vertices of their own section, not of the whole mesh.
        auto corner = [&](size_t i) { return section.vertices[section.indices[i]].position; };
        // Adding on the left avoids the unsigned wrap of size() - 2 on an empty list, and drops an
        // incomplete triple: 7 indices give 2 triangles.
        for (size_t i = 0; i + 2 < section.indices.size(); i += 3)
            found.push_back({corner(i), corner(i + 1), corner(i + 2)});
    }
    return found;
}

}  // namespace Module::ExtendUtil
