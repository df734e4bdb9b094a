#pragma once

#include "engine/render/shape/Parts.h"

namespace Engine {

// A tiled roof slope: from the ridge it falls in a hollow curve and lifts at its corners. Its ridge lies
// along x at the height of `at`, its eave `run` before it and `rise` below.
struct SlopePart : Part {
    LAMPLIT_DESCRIBE(SlopePart, (Part), length, eaveLength, run, rise, lift, flare, ridgeLift, tileStep,
                     tileRadius, fine, under)
    float length = 6;                 // of the ridge
    std::optional<float> eaveLength;  // longer on a hipped roof
    float run = 3, rise = 1.9f;
    float lift = 0.12f, flare = 0.05f, ridgeLift = 0.16f;  // how the corners and the ridge's ends turn up
    float tileStep = 0.26f, tileRadius = 0.065f;
    bool fine = true;     // round tiles with ends, rafters; else the plain shape for what is far off
    float under = 0.95f;  // how much of its underside is seen

    const char* Wrong() const override {
        return length <= 0 || run <= 0 || rise <= 0 || tileStep < 0.03f || tileRadius <= 0
                   ? "a roof needs a length, a run and a rise above 0"
                   : nullptr;
    }
    void Build(MeshBuilder& builder) const override;
    // On its curve: x along the ridge, t from ridge (0) to eave (1).
    Vector3 Point(float x, float t) const;
    bool little() const { return !fine && run < 0.6f; }  // a cap on a wall: fewer triangles
    static float Fall(float t) {
        float k = 1 - t;
        return 1 - (0.42f * k + 0.58f * k * k);
    }

private:
    float HalfWidth(float t) const;
    float Begin(float x) const;  // the t of its upper end there: a hipped roof is cut off at its sides
    // A row of tiles from there to the eave, as it is seen from afar, and from near by with its end.
    void LayPlainRow(MeshBuilder& builder, float x, float from, Vector2 uv, Vector2 uvFrom) const;
    void LayRow(MeshBuilder& builder, float x, float from, Vector2 uv, Vector2 uvFrom) const;
    void LayDripTile(MeshBuilder& builder, float x) const;  // between two rows
    void LayUnderside(MeshBuilder& builder) const;          // boards and rafters under the overhang
};

// A ridge wall that sweeps up into split tails.
struct RidgePart : Part {
    LAMPLIT_DESCRIBE(RidgePart, (Part), length, lift, height, tail)
    float length = 6, lift = 0.16f, height = 0.2f, tail = 0.3f;
    const char* Wrong() const override {
        return length <= 0 || height <= 0 ? "a ridge needs a length and a height above 0" : nullptr;
    }
    void Build(MeshBuilder& builder) const override;
};

// Two slopes, verges and ridge.
struct RoofPart : SlopePart {
    LAMPLIT_DESCRIBE(RoofPart, (SlopePart), tail, ridgeHeight, back)
    float tail = 0.3f, ridgeHeight = 0.2f;
    bool back = false;  // the back is seen, too
    void Build(MeshBuilder& builder) const override;
};

// Four slopes that meet in upturned ribs: `length` and `depth` are those of the top, the eaves run out all
// around.
struct HipRoofPart : SlopePart {
    LAMPLIT_DESCRIBE(HipRoofPart, (SlopePart), depth, back)
    float depth = 0.1f;
    bool back = false;
    void Build(MeshBuilder& builder) const override;
};

// The wall under a roof's curve, at both ends of a house.
struct GablePart : SlopePart {
    LAMPLIT_DESCRIBE(GablePart, (SlopePart), width, depth, drop)
    float width = 6, depth = 4.5f, drop = 1;  // of the house; how far the wall reaches down from the ridge
    void Build(MeshBuilder& builder) const override;
};

}  // namespace Engine
