#pragma once

#include "engine/render/shape/Parts.h"

namespace Engine {

// What grows: the same seed grows the same way.
struct PlantPart : Part {
    LAMPLIT_DESCRIBE(PlantPart, (Part), height, seed)
    float height = 1;
    int seed = 1;
    const char* Wrong() const override {
        return height <= 0 || height > 100 ? "a plant needs a height of 0 to 100 metres" : nullptr;
    }
};

struct PinePart : PlantPart {
    LAMPLIT_DESCRIBE(PinePart, (PlantPart), lean)
    float lean = 0.25f;  // to its right, in radians
    void Build(MeshBuilder& builder) const override;

private:
    std::vector<Vector3> Trunk() const;
};

struct BareTreePart : PlantPart {
    LAMPLIT_DESCRIBE(BareTreePart, (PlantPart))
    void Build(MeshBuilder& builder) const override;
};

struct BambooPart : PlantPart {
    LAMPLIT_DESCRIBE(BambooPart, (PlantPart), count, spread)
    int count = 22;
    float spread = 2;
    void Build(MeshBuilder& builder) const override;
};

struct ReedsPart : PlantPart {
    LAMPLIT_DESCRIBE(ReedsPart, (PlantPart), count, spread)
    int count = 120;
    Vector2 spread{1, 0.5f};
    void Build(MeshBuilder& builder) const override;
};

struct LeavesPart : PlantPart {
    LAMPLIT_DESCRIBE(LeavesPart, (PlantPart), count)
    int count = 16;
    void Build(MeshBuilder& builder) const override;
};

// A grave's or a garden's mound.
struct MoundPart : PlantPart {
    LAMPLIT_DESCRIBE(MoundPart, (PlantPart), radius)
    float radius = 1.05f;
    void Build(MeshBuilder& builder) const override;
};

// A ridge line of cut paper far off, standing around `at` from one heading to another, fading out downward.
struct HillsPart : PlantPart {
    LAMPLIT_DESCRIBE(HillsPart, (PlantPart), distance, from, to, fade, opacity)
    float distance = 300, from = -75, to = 75, fade = 60;
    float opacity = 0.3f;  // hardly darker than the sky behind
    const char* Wrong() const override {
        return distance <= 0 || height <= 0 ? "hills need a distance and a height above 0" : nullptr;
    }
    void Build(MeshBuilder& builder) const override;
};

// A cord between two points with strips of spell paper.
struct TalismansPart : Part {
    LAMPLIT_DESCRIBE(TalismansPart, (Part), from, to, count, seed, sag, size)
    Vector3 from{-2.5f, 0, 0}, to{2.5f, 0, 0};
    int count = 13, seed = 4;
    float sag = 0.5f, size = 1;
    const char* Wrong() const override {
        return from == to || count < 0 || count > 200
                   ? "a talisman string needs two ends and at most 200 talismans"
                   : nullptr;
    }
    void Build(MeshBuilder& builder) const override;
};

// Scraps of paper or sparks in the air.
struct ScatterPart : Part {
    LAMPLIT_DESCRIBE(ScatterPart, (Part), size, count, seed, scrap, other)
    Vector3 size{3, 2, 3};
    int count = 40, seed = 1;
    float scrap = 0.035f;
    std::optional<Color> other;  // of every fourth scrap
    const char* Wrong() const override {
        return count < 1 || count > 5000 ? "a scatter has 1 to 5000 scraps" : nullptr;
    }
    void Build(MeshBuilder& builder) const override;
};

}  // namespace Engine
