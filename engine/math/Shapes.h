#pragma once

#include "engine/math/Vector.h"

namespace Engine {

// Red, green, blue as on screen (gamma-encoded), 0 to 1, with opacity. Written "#RRGGBB" or "#RRGGBBAA" in
// content.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
    static constexpr Color Hex(unsigned rgb, float a = 1) {
        return {((rgb >> 16) & 255) / 255.0f, ((rgb >> 8) & 255) / 255.0f, (rgb & 255) / 255.0f, a};
    }
    constexpr Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr bool operator==(const Color&) const = default;
    static constexpr Color Lerp(const Color& a, const Color& b, float t) {
        return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
    }
};

// From its lower left corner (x, y).
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    constexpr Vector2 Min() const { return {x, y}; }
    constexpr Vector2 Max() const { return {x + width, y + height}; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    constexpr bool Contains(Vector2 p) const {
        return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height;
    }
    constexpr bool operator==(const Rect&) const = default;
};

// An axis-aligned box whose faces count as inside.
struct Bounds {
    Vector3 center, size;

    constexpr Vector3 Min() const { return center - size * 0.5f; }
    constexpr Vector3 Max() const { return center + size * 0.5f; }
    constexpr bool Contains(const Vector3& p) const {
        Vector3 a = Min(), b = Max();
        return p.x >= a.x && p.x <= b.x && p.y >= a.y && p.y <= b.y && p.z >= a.z && p.z <= b.z;
    }
    static constexpr Bounds FromMinMax(const Vector3& a, const Vector3& b) { return {(a + b) * 0.5f, b - a}; }
};

struct Ray {
    Vector3 origin, direction;
    Vector3 At(float distance) const { return origin + direction * distance; }
};

}  // namespace Engine
