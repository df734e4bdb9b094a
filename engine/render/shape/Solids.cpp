/*
 * Builds the solids that need loops of their own: a disc as a fan, ground as a grid of tiles, and
 * steps as boxes between two sloping cheeks.
 */
#include "engine/render/shape/Solids.h"

#include "engine/math/Scalar.h"

namespace Engine {

void DiscPart::Build(MeshBuilder& builder) const {
    builder.Use(material, color());
    uint32_t middle = builder.Vertex({}, Vector3::forward, {0.5f, 0.5f}, color());
    // The rim's first point is laid twice, at 0 and at the full turn, so the last triangle closes
    // the disc: 20 sides take 22 vertices with the middle.
    for (int i = 0; i <= sides; i++) {
        float a = 2 * pi * float(i) / float(sides);
        builder.Vertex({std::cos(a) * radius, std::sin(a) * radius, 0}, Vector3::forward,
                       {0.5f - 0.5f * std::cos(a), 0.5f - 0.5f * std::sin(a)}, color());
        if (i) builder.Triangle(middle, middle + uint32_t(i), middle + uint32_t(i) + 1);
    }
}

void GroundPart::Build(MeshBuilder& builder) const {
    builder.Use(material, color());
    // Tiles are stretched to fill the size exactly: 10 metres with a tile of 3 make three tiles of
    // 3.33.
    int nx = std::max(1, int(std::round(size.x / tile))), nz = std::max(1, int(std::round(size.y / tile)));
    float w = size.x / float(nx), d = size.y / float(nz);
    for (int i = 0; i < nx; i++)
        for (int j = 0; j < nz; j++) {
            float x = float(i) * w - size.x / 2, z = float(j) * d - size.y / 2;
            // The picture's place comes from the position on the whole ground, so neighbouring
            // tiles agree at their shared edge.
            uint32_t first =
                builder.Vertex({x, 0, z}, Vector3::up, Vector2{x, z} * builder.perMetre(), color());
            builder.Vertex({x, 0, z + d}, Vector3::up, Vector2{x, z + d} * builder.perMetre(), color());
            builder.Vertex({x + w, 0, z + d}, Vector3::up, Vector2{x + w, z + d} * builder.perMetre(),
                           color());
            builder.Vertex({x + w, 0, z}, Vector3::up, Vector2{x + w, z} * builder.perMetre(), color());
            builder.Triangle(first, first + 1, first + 2);
            builder.Triangle(first, first + 2, first + 3);
        }
}

void StepsPart::Build(MeshBuilder& builder) const {
    builder.Use(material, color());
    // Each box is 8 percent deeper than its run, so it overlaps its neighbours. Seven default
    // steps climb 1.05 and go back 2.38.
    for (int i = 0; i < count; i++)
        builder.Box({0, rise * (float(i) + 0.5f), -run * (float(i) + 0.5f)}, {width, rise, run * 1.08f},
                    0.018f, 1.5f);
    for (float side : {-1.0f, 1.0f}) {
        float x = side * (width / 2 + 0.16f);
        builder.Beam({x, 0.16f, 0.05f}, {x, rise * float(count) + 0.14f, -run * float(count)}, 0.3f, 0.26f,
                     0.02f);
        builder.Box({x, 0.3f, 0.16f}, {0.4f, 0.6f, 0.4f}, 0.03f);
        // The drum lies across the post and sinks in a little: its underside is at 0.56, the
        // post's top at 0.6.
        builder.Rod({x - 0.13f, 0.78f, 0.16f}, {x + 0.13f, 0.78f, 0.16f}, 0.22f, 0.22f, 14);
    }
}

}  // namespace Engine
