#pragma once

#include <vector>

#include "engine/asset/Asset.h"
#include "engine/math/Shapes.h"

namespace Engine {

struct MeshVertex {
    Vector3 position, normal;
    Vector2 uv;
    Color
        tint;  // multiplies the material's colour, in linear light, up to 2; opacity is the material's to use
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
