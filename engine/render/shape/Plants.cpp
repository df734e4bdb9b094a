/*
 * Grows pines, bare trees, bamboo, reeds, leaves, mounds and hills, and lays papers on a cord and
 * scattered scraps, all out of MeshBuilder's tubes, sheets and quads. Where chance is needed, a
 * part takes its rolls one after another from a single Dice made from its seed, so an added or
 * moved roll changes what later ones get. The alpha of the colours says how freely a point hangs
 * and often grows from the held end to the loose one; in the hills it is set from opacity.
 */
#include "engine/render/shape/Plants.h"

#include "engine/math/Scalar.h"
#include "engine/render/shape/Noise.h"

namespace Engine {

// Angle 0 points along +z and a quarter turn along +x, always with length 1.
static Vector3 Round(float angle) {
    return {std::sin(angle), 0, std::cos(angle)};
}

// A cloud of needles: three scalloped domes, one on the other.
static void LayNeedles(MeshBuilder& b, Dice& dice, const Vector3& at, float radius, float tone) {
    Color low = Paint(0x2C4A48, 0.55f * tone), high = Paint(0x6F9A88, 0.62f * tone);
    for (int i = 0; i < 3; i++) {
        // lobes is a whole number, so the absolute sine has the same value at a = 0 and a = 2 pi
        // and the rim closes. The three domes reach 1, 0.76 and 0.52 of radius.
        float reach = radius * (1 - 0.24f * float(i)), lobes = float(7 + int(dice.Roll() * 4)),
              phase = dice.Roll(0, 6);
        Vector3 middle =
            at + Vector3{dice.Roll(-0.1f, 0.1f), float(i) * 0.17f, dice.Roll(-0.1f, 0.1f)} * radius;
        b.Use("Leaf", high);
        // Going round with u and outward with v makes the front face down, so the sheet is laid
        // turned.
        b.Sheet(
            26, 3,
            [&](float u, float v) {
                float a = u * 2 * pi, lobe = std::abs(std::sin(a * lobes * 0.5f + phase)),
                      out = reach * v * (0.94f + 0.11f * v * lobe);
                return middle + Vector3{std::sin(a) * out, radius * (0.17f * (1 - v * v) - 0.03f * v),
                                        std::cos(a) * out * 0.8f};
            },
            {8, 1}, true,
            [&](float, float v) {
                Color c = Color::Lerp(high, low, v * 0.75f);
                c.a = 0.06f;
                return c;
            });
    }
}

// Without roots a trunk looks cut off.
static void LayRoots(MeshBuilder& b, float radius) {
    for (int i = 0; i < 5; i++) {
        // Each root starts within the trunk, at 0.45 of its radius, and ends 0.3 of it below the
        // ground; a tube has no caps to close its ends.
        Vector3 way = Round((float(i) + 0.3f) * 0.4f * pi) * radius, up = Vector3::up * radius;
        b.Tube({way * 0.45f + up * 1.3f, way * 1.3f + up * 0.5f, way * 2.8f - up * 0.3f}, radius * 0.6f,
               radius * 0.25f, 4);
    }
}

std::vector<Vector3> PinePart::Trunk() const {
    std::vector<Vector3> trunk;
    Vector3 at;
    float s = float(seed);
    for (int i = 0; i <= 10; i++) {
        float k = float(i) / 10;
        // Pushed before the step is added, so the first point is the foot and the eleventh, after
        // ten steps of 0.1, stands at the full height.
        trunk.push_back(at);
        at +=
            Vector3{std::sin(lean + std::sin(k * 5 + s) * 0.55f) * 0.09f, 0.1f, std::cos(s + k * 4) * 0.02f} *
            height;
    }
    return trunk;
}

void PinePart::Build(MeshBuilder& b) const {
    Dice dice(seed);
    const auto trunk = Trunk();
    const Color bark = Paint(0x6A5648, 0.5f);
    b.Use("Wood", bark);
    b.Tube(trunk, height * 0.035f, height * 0.01f, 8);
    LayRoots(b, height * 0.035f);
    for (int i = 0; i < 6; i++) {  // branches
        // The branches leave at points 4 to 9 and the top cloud sits at point 10, so Trunk has to
        // give eleven points.
        Vector3 from = trunk[size_t(4 + i)];
        float length = height * (0.34f - 0.035f * float(i));
        Vector3 to = from + Vector3{i & 1 ? length : -length, height * (0.04f + 0.02f * dice.Roll()),
                                    dice.Roll(-0.5f, 0.5f) * length};
        b.Use("Wood", bark);
        b.Tube({from, (from + to) * 0.5f + Vector3{0, height * 0.03f, 0}, to}, height * 0.014f,
               height * 0.005f, 5);
        LayNeedles(b, dice, to, height * (0.19f - 0.012f * float(i)), 1);
        if (dice.Roll() < 0.6f)
            LayNeedles(b, dice,
                       (from + to) * 0.5f + Vector3{0, height * 0.05f, dice.Roll(-0.1f, 0.1f) * height},
                       height * 0.11f, 0.9f);
    }
    LayNeedles(b, dice, trunk[10] + Vector3{0, 0.05f * height, 0}, height * 0.14f, 1.1f);
}

void BareTreePart::Build(MeshBuilder& b) const {
    Dice dice(seed);
    b.Use("Wood", tint ? color() : Paint(0x5A4C48, 0.45f));
    // A std::function, since the lambda calls itself. more counts the levels left: from 4 down to
    // 0, with two or three children each, a tree has 31 to 121 tubes, roots aside.
    std::function<void(Vector3, Vector3, float, float, int)> branch = [&](Vector3 from, Vector3 way,
                                                                          float length, float radius,
                                                                          int more) {
        std::vector<Vector3> points{from};
        for (int i = 0; i < 4; i++) {
            way = (way + Vector3{dice.Roll(-0.3f, 0.3f), dice.Roll(-0.08f, 0.2f), dice.Roll(-0.3f, 0.3f)})
                      .Normalized();
            points.push_back(points.back() + way * (length * 0.25f));
        }
        b.Tube(points, radius, radius * 0.62f, more > 2 ? 7 : 4);
        if (more <= 0) return;
        for (int i = 0, count = 2 + (dice.Roll() < 0.5f); i < count; i++) {
            Vector3 next = (way + Vector3{dice.Roll(-1, 1), dice.Roll(-0.1f, 0.5f), dice.Roll(-0.8f, 0.8f)})
                               .Normalized();
            // Children leave in turn from the last point but one and from the tip. Their radius of
            // 0.58 is less than the 0.62 the parent ends with, so they start within it.
            branch(points[size_t(3 + (i & 1))], next, length * dice.Roll(0.55f, 0.8f), radius * 0.58f,
                   more - 1);
        }
    };
    branch({}, {0.12f, 1, 0}, height * 0.42f, height * 0.035f, 4);
    LayRoots(b, height * 0.035f);
}

void BambooPart::Build(MeshBuilder& b) const {
    Dice dice(seed);
    for (int i = 0; i < count; i++) {
        Vector3 foot{dice.Roll(-spread, spread), 0, dice.Roll(-spread, spread) * 0.6f};
        float tall = height * dice.Roll(0.7f, 1.1f), leanX = dice.Roll(-0.5f, 0.5f),
              leanZ = dice.Roll(-0.3f, 0.3f);
        std::vector<Vector3> cane;
        for (int k = 0; k <= 8; k++) {
            float t = float(k) / 8;
            // Leaning with t * t keeps the foot upright and bends the top; the tip ends at 0.94 of
            // tall.
            cane.push_back(
                foot + Vector3{leanX * t * t * 0.25f, t * (1 - 0.06f * t * t), leanZ * t * t * 0.25f} * tall);
        }
        b.Use("Wood", Paint(0x7F9468, 0.55f));
        b.Tube(cane, 0.035f, 0.008f, 6);
        for (size_t k = 3; k <= 8; k++)
            for (int j = 0; j < 7; j++) {
                float a = dice.Roll(0, 2 * pi), length = dice.Roll(0.22f, 0.42f);
                Vector3 way = (Round(a) - Vector3{0, dice.Roll(0.25f, 0.9f), 0}).Normalized();
                // way has a level part from Round, so the product with up is not zero.
                Vector3 side = Vector3::Cross(way, Vector3::up).Normalized() * (length * 0.075f);
                Vector3 from =
                    cane[k] + Vector3{0, dice.Roll(-0.2f, 0.2f), 0} + Round(a) * dice.Roll(0.05f, 0.3f);
                b.Use("Leaf", Paint(0x6F9A78, dice.Roll(0.4f, 0.75f), 0.3f));
                b.Quad(from, from + way * (length * 0.35f) - side, from + way * length,
                       from + way * (length * 0.35f) + side);
            }
    }
}

void ReedsPart::Build(MeshBuilder& b) const {
    Dice dice(seed);
    for (int i = 0; i < count; i++) {
        Vector3 foot{dice.Roll(-spread.x, spread.x), 0, dice.Roll(-spread.y, spread.y)},
            way = Round(dice.Roll(0, 2 * pi)), side{way.z, 0, -way.x};
        float tall = height * dice.Roll(0.55f, 1.1f), bend = dice.Roll(0.1f, 0.5f) * tall,
              width = dice.Roll(0.012f, 0.026f);
        Color green = Paint(0x5F8474, dice.Roll(0.3f, 0.6f));
        b.Use("Leaf", green);
        b.Sheet(
            1, 5,
            [&](float u, float v) {
                // The blade narrows to 0.04 of its width at the tip, not to nothing, so its last
                // row still has a slope in u.
                return foot + Vector3{0, tall * v - 0.09f * v * v * bend, 0} + way * (bend * v * v) +
                       side * ((u - 0.5f) * 2 * width * (1 - v * 0.96f));
            },
            {1, 1}, false,
            [&](float, float v) {
                Color c = green * (0.5f + 0.8f * v);
                c.a = 0.7f * v * v;
                return c;
            });
        if (dice.Roll() < 0.16f) {  // some are in ear
            Vector3 tip = foot + Vector3{0, tall * 0.86f, 0} + way * bend;
            b.Use("Cloth", Paint(0xC8C0A8, 0.55f, 0.6f));
            b.Tube({tip, tip + Vector3{0, 0.16f, 0} + way * 0.06f, tip + Vector3{0, 0.26f, 0} + way * 0.16f},
                   0.022f, 0.004f, 5);
        }
    }
}

void LeavesPart::Build(MeshBuilder& b) const {
    Dice dice(seed);
    for (int i = 0; i < count; i++) {
        Vector3 way = Round(dice.Roll(0, 2 * pi)), side{way.z, 0, -way.x};
        float length = height * dice.Roll(0.47f, 1), width = dice.Roll(0.03f, 0.05f);
        Color green = Paint(0x5F8A6C, dice.Roll(0.45f, 0.8f));
        b.Use("Leaf", green);
        b.Sheet(
            1, 5,
            [&](float u, float v) {
                // Rises to 0.39 of length at v = 0.625 and drops back to 0.25 at the tip. The
                // added 0.06 gives the foot some width, and min keeps the sine from turning
                // negative, which would cross the two sides.
                return way * (length * 0.8f * v) + Vector3{0, length * (1.25f * v - v * v), 0} +
                       side * ((u - 0.5f) * 2 * width * std::sin(3.1f * std::min(1.0f, v + 0.06f)));
            },
            {1, 1}, false,
            [&](float, float v) {
                Color c = green;
                c.a = 0.2f * v;
                return c;
            });
    }
}

void MoundPart::Build(MeshBuilder& b) const {
    Color grass = tint ? color() : Paint(0x6A7A68, 0.55f);
    b.Use("Leaf", grass);
    float s = float(seed);
    b.Sheet(
        20, 5,
        [&](float u, float v) {
            float a = u * 2 * pi, q = radius * v * (1 + 0.06f * std::sin(a * 3 + s));
            return Vector3{std::sin(a) * q, height * (1 - v * v) * (1 + 0.04f * std::sin(a * 5)),
                           std::cos(a) * q * 1.1f};
        },
        {8, 2}, true, [&](float, float v) { return grass * (1 - 0.5f * v); });
}

void HillsPart::Build(MeshBuilder& b) const {
    b.Use(material, color());
    Color paper = color();
    // One peak for 30 degrees, so a full circle has 12 and the sheet 264 columns.
    int peaks =
        std::max(2, int((to - from) / 30));  // as many for each part of the horizon; a whole circle closes
    auto ridge = [&](float u) {
        float f = Noise::Layers(u, 0.37f, peaks, 3, 5, seed);
        // Squaring keeps the valleys low and draws out the peaks: f = 0.5 gives 0.505 of height, f
        // = 1 gives 1.66.
        return height * (0.12f + 1.54f * f * f);
    };
    for (bool cut : {false, true})  // the sheet, then its pale cut edge
        b.Sheet(
            peaks * 22, 1,
            [&](float u, float v) {
                float y = ridge(u);
                // The cut edge reaches from 0.002 of distance below the ridge to 0.001 above it,
                // so near and far hills show it equally wide.
                return Round((from + (to - from) * u) * toRadians) * distance +
                       Vector3{0, cut ? y + distance * (0.003f * v - 0.002f) : y - fade * (1 - v), 0};
            },
            {1, 1}, false,
            [&](float, float v) {
                Color c = cut ? paper * 1.7f : paper;
                c.a = opacity * (cut ? 0.5f : v);
                return c;
            });
}

void TalismansPart::Build(MeshBuilder& b) const {
    Dice dice(seed);
    // 4 * t * (1 - t) is 0 at both ends and 1 in the middle, where the cord hangs by sag. Cord and
    // papers share it, so each paper hangs on the line.
    auto cord = [&](float t) { return from + (to - from) * t - Vector3{0, sag * 4 * t * (1 - t), 0}; };
    std::vector<Vector3> points;
    for (int i = 0; i <= 16; i++) points.push_back(cord(float(i) / 16));
    b.Use("Cloth", Paint(0xB8A888, 0.5f));
    b.Tube(points, 0.007f, 0.007f, 4);
    // Turns the paper's x along the cord; the minus is there because a turn about y takes +x
    // towards -z.
    float heading = std::atan2(to.z - from.z, to.x - from.x) * -toDegrees;
    for (int i = 0; i < count; i++) {
        // Each paper keeps to its own share of the cord: with 4 papers the first hangs between
        // 0.075 and 0.175.
        float t = (float(i) + 0.5f + dice.Roll(-0.2f, 0.2f)) / float(count), width = 0.135f * size,
              length = 0.4f * size * dice.Roll(0.9f, 1.1f), bend = dice.Roll(-0.05f, 0.05f);
        bool red = i % 4 == 2;
        b.At(cord(t), {dice.Roll(-8, 8), heading + dice.Roll(-18, 18), 0}, Vector3::one, [&] {
            Color paper = red ? Paint(0xC8321F, 0.9f) : Color{1, 1, 1, 0};
            b.Use(red ? "Paper" : dice.Roll() < 0.5f ? "Talisman" : "TalismanFire", paper);
            b.Sheet(
                1, 5,
                [&](float u, float v) {
                    // u runs from +x to -x, as in Picture, so the paper's print is the right way
                    // round from the front.
                    return Vector3{(0.5f - u) * width, -v * length, bend * std::sin(v * 3)};
                },
                {1, 1}, false,
                [&](float, float v) {
                    Color c = paper;
                    c.a = 0.5f * v * v;
                    return c;
                });
        });
    }
}

void ScatterPart::Build(MeshBuilder& b) const {
    Dice dice(seed);
    for (int i = 0; i < count; i++) {
        Vector3 at = Vector3{dice.Roll(-0.5f, 0.5f), dice.Roll(-0.5f, 0.5f), dice.Roll(-0.5f, 0.5f)} * size;
        float s = scrap * dice.Roll(0.65f, 1.3f), bend = dice.Roll(-0.4f, 0.4f);
        b.Use(material, other && i % 4 == 0 ? Paint(*other, strength, sway) : color());
        b.At(at, {dice.Roll(-70, 70), dice.Roll(0, 360), 0}, Vector3::one, [&] {
            b.Sheet(
                2, 2,
                [&](float u, float v) {
                    // The bulge is about zero at both sides and full in the middle, the one column
                    // between them in a sheet of 2 by 2.
                    return Vector3{(u - 0.5f) * 2 * s, (v - 0.5f) * 2.4f * s, bend * s * std::sin(3.1f * u)};
                },
                {0.1f, 0.1f});
        });
    }
}

}  // namespace Engine
