#pragma once

#include <cmath>

namespace Engine {

// x right, y up, z forward, in metres. Angles are degrees everywhere.

struct Vector2 {
    float x = 0, y = 0;

    constexpr Vector2() = default;
    constexpr Vector2(float x, float y) : x(x), y(y) {}

    constexpr Vector2 operator+(Vector2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vector2 operator-(Vector2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2 operator*(float k) const { return {x * k, y * k}; }
    constexpr Vector2 operator*(Vector2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vector2 operator/(float k) const { return {x / k, y / k}; }
    constexpr Vector2& operator+=(Vector2 o) { return *this = *this + o; }
    constexpr Vector2& operator-=(Vector2 o) { return *this = *this - o; }
    constexpr Vector2& operator*=(float k) { return *this = *this * k; }

    float Length() const { return std::sqrt(x * x + y * y); }
    constexpr float SquaredLength() const { return x * x + y * y; }
    // The unit vector of a vector too short to have a direction is zero.
    Vector2 Normalized() const {
        float length = Length();
        return length > 1e-5f ? *this / length : Vector2{};
    }
    static constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
    static constexpr Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }
    static float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
};

// A size in pixels, a range of whole numbers.
struct Vector2Int {
    int x = 0, y = 0;
    bool operator==(const Vector2Int&) const = default;
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z) : x(x), y(y), z(z) {}

    static const Vector3 zero, one, right, up, forward;

    constexpr Vector3 operator+(const Vector3& o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vector3 operator-(const Vector3& o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3 operator*(float k) const { return {x * k, y * k, z * k}; }
    constexpr Vector3 operator*(const Vector3& o) const { return {x * o.x, y * o.y, z * o.z}; }
    constexpr Vector3 operator/(float k) const { return {x / k, y / k, z / k}; }
    constexpr Vector3& operator+=(const Vector3& o) { return *this = *this + o; }
    constexpr Vector3& operator-=(const Vector3& o) { return *this = *this - o; }
    constexpr Vector3& operator*=(float k) { return *this = *this * k; }

    // Equal within a hundred thousandth of a metre, so that a value that went through a matrix still compares
    // equal.
    constexpr bool operator==(const Vector3& o) const { return (*this - o).SquaredLength() < 1e-10f; }

    float Length() const { return std::sqrt(SquaredLength()); }
    constexpr float SquaredLength() const { return x * x + y * y + z * z; }
    Vector3 Normalized() const {
        float length = Length();
        return length > 1e-5f ? *this / length : Vector3{};
    }
    static constexpr float Dot(const Vector3& a, const Vector3& b) {
        return a.x * b.x + a.y * b.y + a.z * b.z;
    }
    static constexpr Vector3 Cross(const Vector3& a, const Vector3& b) {
        return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }
    static constexpr Vector3 Lerp(const Vector3& a, const Vector3& b, float t) { return a + (b - a) * t; }
    static float Distance(const Vector3& a, const Vector3& b) { return (a - b).Length(); }
    static float Angle(const Vector3& a, const Vector3& b);
    static Vector3 MoveTowards(const Vector3& from, const Vector3& to, float maxDistance);
};

inline constexpr Vector3 Vector3::zero{0, 0, 0};
inline constexpr Vector3 Vector3::one{1, 1, 1};
inline constexpr Vector3 Vector3::right{1, 0, 0};
inline constexpr Vector3 Vector3::up{0, 1, 0};
inline constexpr Vector3 Vector3::forward{0, 0, 1};

// Along the ground.
constexpr Vector3 Flat(const Vector3& way) {
    return {way.x, 0, way.z};
}

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;

    constexpr Vector4() = default;
    constexpr Vector4(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}
    constexpr Vector4(const Vector3& v, float w) : x(v.x), y(v.y), z(v.z), w(w) {}
};

}  // namespace Engine
