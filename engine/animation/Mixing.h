#pragma once

#include "engine/math/Quaternion.h"
#include "engine/math/Scalar.h"

namespace Engine {

// What clips move is four numbers, whatever it means: a rotation as a quaternion, a place, a size, a colour.

inline Vector4 operator+(const Vector4& a, const Vector4& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w};
}
inline Vector4 operator-(const Vector4& a, const Vector4& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w};
}
inline Vector4 operator*(const Vector4& a, float k) {
    return {a.x * k, a.y * k, a.z * k, a.w * k};
}
inline float Dot(const Vector4& a, const Vector4& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

inline Quaternion ToQuaternion(const Vector4& v) {
    return {v.x, v.y, v.z, v.w};
}
inline Vector4 ToVector(const Quaternion& q) {
    return {q.x, q.y, q.z, q.w};
}

// A quaternion and its opposite are one rotation; mixed are those that lie near each other.
inline Vector4 NearTo(const Vector4& quaternion, const Vector4& other) {
    return Dot(quaternion, other) < 0 ? quaternion * -1 : quaternion;
}

}  // namespace Engine
