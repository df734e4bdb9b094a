#pragma once

#include "engine/render/shape/Parts.h"

namespace Engine {

// Cloth or paper that hangs from the line between two points: bent, folded, its lower edge torn.
struct ClothPart : Part {
    LAMPLIT_DESCRIBE(ClothPart, (Part), from, to, drop, endDrop, lean, folds, torn, seed, end, whole)
    Vector3 from{-0.5f, 0, 0}, to{0.5f, 0, 0};
    float drop = 1;                // how far it hangs
    std::optional<float> endDrop;  // at `to`, when it differs
    Vector3 lean;                  // where its lower edge is blown to
    float folds = 0.03f;           // depth of the folds
    float torn = 0;                // how far the lower edge is torn up, as a part of the drop
    int seed = 1;
    std::optional<Color> end;  // colour of the lower edge
    bool whole = false;        // shows its material's picture once

    const char* Wrong() const override {
        return from == to || drop <= 0 ? "cloth needs a line to hang from and a length" : nullptr;
    }
    void Build(MeshBuilder& builder) const override;
};

// A garment, a sleeve or a skirt: it hangs down from `at` around the y axis and widens.
struct RobePart : Part {
    LAMPLIT_DESCRIBE(RobePart, (Part), radius, hem, length, open, flare, flat, shoulders, train, folds,
                     foldCount, torn, seed, end)
    float radius = 0.1f, hem = 0.35f, length = 1.2f;
    float open = 0;       // degrees that are left open on each side of the front
    float flare = 1;      // below 1 it widens at once, above 1 near the hem
    float flat = 1;       // its depth at the top for a width of 1
    float shoulders = 0;  // how far its top falls off to the sides
    float train = 0;      // how far it drags behind
    float folds = 0.06f;  // depth of the folds, as a part of the radius
    int foldCount = 9;
    float torn = 0;  // how far the hem is torn up, as a part of the length
    int seed = 1;
    std::optional<Color> end;

    const char* Wrong() const override {
        return radius <= 0 || hem <= 0 || length <= 0 || open < 0 || open > 170 || flare <= 0
                   ? "a robe needs a radius, a hem and a length above 0"
                   : nullptr;
    }
    void Build(MeshBuilder& builder) const override;
};

// A strip along a curve: sash, tongue, lock of hair. Its flat side faces `front`.
struct RibbonPart : Part {
    LAMPLIT_DESCRIBE(RibbonPart, (Part), points, width, endWidth, front, end, whole)
    std::vector<Vector3> points;
    float width = 0.1f;
    std::optional<float> endWidth;
    Vector3 front{0, 0, 1};
    std::optional<Color> end;
    bool whole = false;

    const char* Wrong() const override {
        return points.size() < 2 || width <= 0 ? "a ribbon needs two points and a width" : nullptr;
    }
    void Build(MeshBuilder& builder) const override;
};

// The threads that everything living hangs from: they fade out above. Where they are thinner than a pixel,
// they blend with what is behind them, or they would break up into dashes.
struct ThreadPart : Part {
    LAMPLIT_DESCRIBE(ThreadPart, (Part), length, radius, lean, fades)
    float length = 3.5f, radius = 0.003f;
    Vector3 lean{0.12f, 0, 0.1f};  // of the upper end
    bool fades = true;             // or it is seen up to where it is tied

    const char* Wrong() const override {
        return length <= 0 || radius <= 0 ? "a thread needs a length and a radius above 0" : nullptr;
    }
    void Build(MeshBuilder& builder) const override;
};

}  // namespace Engine
