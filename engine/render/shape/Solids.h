#pragma once

#include "engine/render/shape/Parts.h"

namespace Engine {

struct BoxPart : Part {
    LAMPLIT_DESCRIBE(BoxPart, (Part), size, bevel, edge, standing)
    Vector3 size{1, 1, 1};
    float bevel = 0.012f;   // the cut edges
    float edge = 1.35f;     // and how much lighter they are
    bool standing = false;  // `at` is the middle of its foot, which nobody sees

    const char* Wrong() const override {
        return size.x <= 0 || size.y <= 0 || size.z <= 0 ? "a box needs a size above 0" : nullptr;
    }
    void Build(MeshBuilder& builder) const override {
        builder.Use(material, color());
        builder.Box({0, standing ? size.y / 2 : 0, 0}, size, bevel, edge, !standing);
    }
};

struct BeamPart : Part {
    LAMPLIT_DESCRIBE(BeamPart, (Part), from, to, width, height, bevel)
    Vector3 from, to{0, 1, 0};
    float width = 0.1f, height = 0.1f, bevel = 0.01f;

    const char* Wrong() const override { return from == to ? "a beam needs two ends" : nullptr; }
    void Build(MeshBuilder& builder) const override {
        builder.Use(material, color());
        builder.Beam(from, to, width, height, bevel);
    }
};

struct LathePart : Part {
    LAMPLIT_DESCRIBE(LathePart, (Part), profile, sides, smooth, wrap, around, show)
    std::vector<Vector2> profile;  // radius and height, from the bottom up
    int sides = 16;
    bool smooth = true;
    bool wrap = false;   // the material's picture goes around …
    float around = 1;    // … so many times,
    Vector2 show{0, 1};  // this part of its height

    const char* Wrong() const override {
        return profile.size() < 2 || sides < 3 || sides > 128
                   ? "a lathe needs a profile of two points and 3 to 128 sides"
                   : nullptr;
    }
    void Build(MeshBuilder& builder) const override {
        builder.Use(material, color());
        builder.Lathe(Outline(), sides, smooth, wrap ? Vector2{around, show.y - show.x} : Vector2{},
                      wrap ? show.x : 0);
    }

protected:
    // A ring, which ends as high as it begins, has no bottom: drawn either way, it is seen from outside.
    std::vector<Vector2> Outline() const {
        float turn = 0;  // above 0 when it goes up outside
        for (size_t i = 0; i < profile.size(); i++) {
            const Vector2 &one = profile[i], &next = profile[(i + 1) % profile.size()];
            turn += one.x * next.y - next.x * one.y;
        }
        const Vector2 &first = profile.front(), &last = profile.back();
        const bool isRing = std::abs(first.y - last.y) < 1e-4f && first.x > 0 && last.x > 0;
        return isRing && turn < 0 ? std::vector(profile.rbegin(), profile.rend()) : profile;
    }
};

struct PrismPart : LathePart {
    LAMPLIT_DESCRIBE(PrismPart, (LathePart), corner)
    float corner = 0;  // degrees by which the first corner is turned
    void Build(MeshBuilder& builder) const override {
        builder.Use(material, color());
        builder.Prism(Outline(), sides, corner);
    }
};

struct RodPart : Part {
    LAMPLIT_DESCRIBE(RodPart, (Part), from, to, radius, endRadius, sides, caps)
    Vector3 from, to{0, 1, 0};
    float radius = 0.05f;
    std::optional<float> endRadius;
    int sides = 10;
    bool caps = false;

    const char* Wrong() const override {
        return from == to || radius < 0 || sides < 3 ? "a rod needs two ends, a radius and 3 sides" : nullptr;
    }
    void Build(MeshBuilder& builder) const override {
        builder.Use(material, color());
        builder.Rod(from, to, radius, endRadius.value_or(radius), sides, caps);
    }
};

struct BallPart : Part {
    LAMPLIT_DESCRIBE(BallPart, (Part), radius, sides, rings)
    Vector3 radius{0.1f, 0.1f, 0.1f};
    int sides = 12, rings = 8;

    const char* Wrong() const override {
        return radius.x <= 0 || radius.y <= 0 || radius.z <= 0 || sides < 3 || rings < 2 || rings > 128
                   ? "a ball needs a radius above 0, 3 sides and 2 to 128 rings"
                   : nullptr;
    }
    void Build(MeshBuilder& builder) const override {
        builder.Use(material, color());
        builder.Ball({}, radius, sides, rings);
    }
};

struct TubePart : Part {
    LAMPLIT_DESCRIBE(TubePart, (Part), points, radius, endRadius, sides)
    std::vector<Vector3> points;
    float radius = 0.05f;
    std::optional<float> endRadius;
    int sides = 7;

    const char* Wrong() const override {
        return points.size() < 2 || sides < 3 ? "a tube needs two points" : nullptr;
    }
    void Build(MeshBuilder& builder) const override {
        builder.Use(material, color());
        builder.Tube(points, radius, endRadius.value_or(radius), sides);
    }
};

// A whole picture on a flat card, seen from its front.
struct PicturePart : Part {
    LAMPLIT_DESCRIBE(PicturePart, (Part), size)
    Vector2 size{1, 1};

    const char* Wrong() const override {
        return size.x <= 0 || size.y <= 0 ? "a picture needs a size above 0" : nullptr;
    }
    void Build(MeshBuilder& builder) const override {
        builder.Use(material, color());
        builder.Picture({}, size.x, size.y);
    }
};

// A flat disc cut out of a picture, seen from its front.
struct DiscPart : Part {
    LAMPLIT_DESCRIBE(DiscPart, (Part), radius, sides)
    float radius = 0.5f;
    int sides = 20;

    const char* Wrong() const override {
        return radius <= 0 || sides < 3 ? "a disc needs a radius above 0" : nullptr;
    }
    void Build(MeshBuilder& builder) const override;
};

// Ground of flat tiles, its texture running on from tile to tile.
struct GroundPart : Part {
    LAMPLIT_DESCRIBE(GroundPart, (Part), size, tile)
    Vector2 size{12, 12};
    float tile = 3;

    const char* Wrong() const override {
        return size.x <= 0 || size.y <= 0 || tile <= 0 || size.x * size.y / (tile * tile) > 4000
                   ? "ground needs a size above 0 and at most 4000 tiles"
                   : nullptr;
    }
    void Build(MeshBuilder& builder) const override;
};

// A flight of steps that climbs away from its front, between two cheeks.
struct StepsPart : Part {
    LAMPLIT_DESCRIBE(StepsPart, (Part), width, count, rise, run)
    float width = 3.4f, rise = 0.15f, run = 0.34f;
    int count = 7;

    const char* Wrong() const override {
        return width <= 0 || count < 1 || count > 200 || rise <= 0 || run <= 0
                   ? "steps need a width, a rise, a run and 1 to 200 of them"
                   : nullptr;
    }
    void Build(MeshBuilder& builder) const override;
};

}  // namespace Engine
