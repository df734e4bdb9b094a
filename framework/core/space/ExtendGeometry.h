#pragma once

#include <vector>

#include "engine/math/Matrix.h"
#include "engine/math/Shapes.h"
#include "framework/core/space/Line.h"

namespace Engine {
class Mesh;
class Transform;
}  // namespace Engine

// Small operations on points, rectangles, matrices, boxes and meshes.
namespace Module::ExtendUtil {
using namespace Engine;

inline float Distance(const Vector3& p, const Vector3& q) {
    return Vector3::Distance(p, q);
}
inline float Distance(const Vector3& p) {
    return p.Length();
}
inline float HorizonDistance(const Vector3& point, const Vector3& target) {  // as if both were at one height
    return Vector3::Distance(point, {target.x, point.y, target.z});
}
inline float Angle(const Vector3& a, const Vector3& b) {
    return Vector3::Angle(a, b);
}
// Each axis by itself.
Vector3 Clamp(const Vector3& vector, const Vector3& from, const Vector3& to);
Vector2 Clamp(Vector2 vector, Vector2 from, Vector2 to);
template <class Vector>
Vector ClampVector(const Vector& vector, const Vector& from, const Vector& to) {
    return Clamp(vector, from, to);
}
inline Vector2 Clamps(Vector2 vector, Vector2 from, Vector2 to) {
    return Clamp(vector, from, to);
}
inline Vector3 ToVector3(Vector2 vector) {
    return {vector.x, vector.y, 0};
}
inline Vector2 ToVector2(const Vector3& vector) {
    return {vector.x, vector.y};
}

// To the target's foot point: where it would stand on the player's ground.
float DistanceToTarget(const Transform& player, const Vector3& target);
bool IsForward2Target(const Transform& player, const Vector3& target);  // also when it is exactly beside

float SharedArea(const Rect& a, const Rect& b);

enum class Direction2D { Up, Right, Down, Left };
Line GetBounds(const Rect& rectangle, Direction2D side);
bool Intersect(const Rect& rectangle, const Vector2& from, const Vector2& to, Direction2D side,
               Vector2& crossing);

inline Vector3 GetPostion(const Matrix& matrix) {
    return matrix.Translation();
}
Quaternion GetRotation(const Matrix& matrix);
Vector3 GetScale(const Matrix& matrix);  // the lengths of its rows

// A box turned about its centre; its faces count as inside.
bool ContainPoint(const Bounds& box, const Vector3& point, const Quaternion& rotation);
std::vector<Trangle> GetTrangles(const Mesh& mesh);

}  // namespace Module::ExtendUtil
