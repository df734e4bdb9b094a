#pragma once

#include <algorithm>
#include <limits>

#include "engine/math/Vector.h"

namespace Engine {

inline constexpr float pi = 3.14159265358979f;
inline constexpr float toRadians = pi / 180;
inline constexpr float toDegrees = 180 / pi;

inline constexpr float Clamp01(float x) {
    return x < 0 ? 0 : x > 1 ? 1 : x;
}
inline constexpr float Lerp(float a, float b, float t) {
    return a + (b - a) * t;
}
inline constexpr float SmoothStep(float from, float to, float x) {
    float t = Clamp01((x - from) / (to - from));
    return t * t * (3 - 2 * t);
}
float MoveTowards(float from, float to, float maxStep);
// The shortest way from one heading to another, -180 to 180.
float DeltaAngle(float from, float to);

// Critically damped approach; the caller keeps the velocity between calls.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime,
                 float maxSpeed = std::numeric_limits<float>::max() / 1e6f);
Vector2 SmoothDamp(Vector2 current, Vector2 target, Vector2& velocity, float smoothTime, float deltaTime);
Vector3 SmoothDamp(const Vector3& current, const Vector3& target, Vector3& velocity, float smoothTime,
                   float deltaTime);

}  // namespace Engine
