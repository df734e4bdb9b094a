#pragma once

#include "engine/render/shape/Parts.h"

// What puppets and the player's hands are made of.

namespace Engine {

// Rods with a ball at each joint: fingers.
struct FingerPart : Part {
    LAMPLIT_DESCRIBE(FingerPart, (Part), points, radius, endRadius, sides)
    std::vector<Vector3> points;
    float radius = 0.013f, endRadius = 0.01f;
    int sides = 9;

    const char* Wrong() const override {
        return points.size() < 2 || radius <= 0 || sides < 3 ? "a finger needs two points and a radius"
                                                             : nullptr;
    }
    void Build(MeshBuilder& builder) const override;
};

// One of a puppet's limbs: a flattened tube of paper that swells in its middle.
struct LimbPart : Part {
    LAMPLIT_DESCRIBE(LimbPart, (Part), from, to, radius, endRadius, flat)
    Vector3 from, to{0, -0.4f, 0};
    float radius = 0.07f, endRadius = 0.05f, flat = 0.55f;

    const char* Wrong() const override {
        return from == to || radius <= 0 || endRadius < 0 || flat <= 0
                   ? "a limb needs two ends and a radius above 0"
                   : nullptr;
    }
    void Build(MeshBuilder& builder) const override;
};

// Five long paper fingers with dark claws, reaching forward from the wrist (+z), the back of the hand up. 0.5
// m long.
struct HandPart : Part {
    LAMPLIT_DESCRIBE(HandPart, (Part), curl, spread, claws)
    float curl = 0.4f, spread = 0.38f;
    Color claws = Color::Hex(0x1A1016);

    void Build(MeshBuilder& builder) const override;
};

// A face of painted board, bent around a head, its front +z; 0.54 m high.
struct MaskPart : Part {
    LAMPLIT_DESCRIBE(MaskPart, (Part), nose)
    float nose = 0.05f;

    void Build(MeshBuilder& builder) const override;
};

// A straight blade that stands on its place: one side of the ridge bright, the other dark.
struct BladePart : Part {
    LAMPLIT_DESCRIBE(BladePart, (Part), length, width, thickness, point)
    float length = 0.8f, width = 0.037f, thickness = 0.0104f;
    float point = 0.1f;  // the part of the length that tapers to the tip

    const char* Wrong() const override {
        return length <= 0 || width <= 0 || thickness <= 0 || point <= 0 || point >= 1
                   ? "a blade needs a length, a width and a point between 0 and 1"
                   : nullptr;
    }
    void Build(MeshBuilder& builder) const override;
};

}  // namespace Engine
