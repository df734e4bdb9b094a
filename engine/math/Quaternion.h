#pragma once

#include "engine/math/Vector.h"

namespace Engine {

// A rotation. Euler angles are applied yaw, pitch, roll: positive yaw turns right, positive pitch looks
// down, positive roll leans left; they read back as 0 to 360.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    constexpr Quaternion() = default;
    constexpr Quaternion(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}

    static Quaternion Euler(const Vector3& degrees);
    static Quaternion Euler(float pitch, float yaw, float roll) { return Euler(Vector3{pitch, yaw, roll}); }
    static Quaternion AngleAxis(float degrees, const Vector3& axis);
    // Looks along `forward`; a direction of no length gives no rotation.
    static Quaternion LookRotation(const Vector3& forward, const Vector3& up = Vector3::up);
    static Quaternion FromToRotation(const Vector3& from, const Vector3& to);
    static Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t);
    static Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float maxDegrees);
    static float Angle(const Quaternion& a, const Quaternion& b);

    Vector3 EulerAngles() const;
    Quaternion Inverse() const { return {-x, -y, -z, w}; }
    Quaternion Normalized() const;

    Quaternion operator*(const Quaternion& o) const;
    Vector3 operator*(const Vector3& v) const;
    bool operator==(const Quaternion& o) const { return Angle(*this, o) < 0.001f; }
};

}  // namespace Engine
