#pragma once

#include <cmath>
#include <cstdint>
#include <vector>

#include "engine/asset/Asset.h"
#include "engine/math/Scalar.h"
#include "engine/math/Shapes.h"

namespace Engine {

// Linear light up to 2 in the 8 bits that the card gets: their root keeps the dark ones apart.
struct MeshTint {
    uint8_t r, g, b, a;
    MeshTint(const Color& light = {})
        : r(Root(light.r)), g(Root(light.g)), b(Root(light.b)), a(uint8_t(Clamp01(light.a) * 255)) {}

private:
    static uint8_t Root(float x) { return uint8_t(std::sqrt(Clamp01(x * 0.5f)) * 255); }
};

struct MeshVertex {
    Vector3 position, normal;
    Vector2 uv;
    MeshTint tint;  // multiplies the material's colour; opacity is the material's to use
};

// The triangles of one material. Counter-clockwise seen from outside, with x right, y up, z forward mirrored
// by the renderer alone: here the front face's normal is (b - a) × (c - a).
struct MeshSection {
    std::string material;  // address of a .mat, or empty for the renderer's own choice
    std::vector<MeshVertex> vertices;
    std::vector<uint32_t> indices;
};

// Triangles that drawing, collisions and the navigation mesh share.
class Mesh : public Asset {
    LAMPLIT_OBJECT(Mesh, (Asset))

public:
    std::vector<MeshSection> sections;

    Bounds bounds() const {
        Vector3 low = Vector3::one * 1e9f, high = -low;
        for (auto& section : sections)
            for (auto& vertex : section.vertices) {
                const Vector3& p = vertex.position;
                low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
                high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
            }
        return low.x > high.x ? Bounds{} : Bounds::FromMinMax(low, high);
    }
};

}  // namespace Engine
