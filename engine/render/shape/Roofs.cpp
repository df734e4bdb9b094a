/*
 * Lays tiled roofs over one curved surface: SlopePart::Point gives the places on it, and the tile
 * rows, rafters, verges, hip ribs and the gable's top edge all follow it. RoofPart and HipRoofPart
 * copy themselves into plain slopes, alter the copies and build them turned into place, then add
 * their own verges, ridge or ribs. The builder keeps the material last chosen, so the order of Use
 * and Tint calls matters.
 */
#include "engine/render/shape/Roofs.h"

#include "engine/math/Scalar.h"

namespace Engine {

static const Color tileTint = Paint(0x8A929C, 0.62f), rollTint = Paint(0x98A0A8, 0.8f);

// The fifth power of u keeps the middle nearly straight and bends just the corners: halfway out,
// 1/32 of the lift is left. With the default sizes the corner at x = 3, t = 1 lands at (3.05,
// -1.78, 3.05). At x = 0 nothing but the fall remains.
Vector3 SlopePart::Point(float x, float t) const {
    // u may pass 1 a little for an x beyond the slope's side; the cap stops its powers from
    // running away.
    float u = std::min(1.2f, std::abs(x) / HalfWidth(t)), side = x < 0 ? -1.0f : 1.0f, u3 = u * u * u,
          u5 = u3 * u * u;
    return {x + side * flare * u5 * t,
            -rise * Fall(t) + lift * u5 * t * std::sqrt(t) + ridgeLift * u3 * (1 - t),
            run * t + flare * u5 * t * t};
}

float SlopePart::HalfWidth(float t) const {
    float top = length / 2, low = eaveLength.value_or(length) / 2;
    return top + (low - top) * t;
}

// Turns HalfWidth around: it solves |x| = HalfWidth(t) for t. With a ridge of 6 and an eave of 12,
// x = 4.5 gives 0.5. Beyond the eave's end it passes 1, so callers must leave such rows out.
float SlopePart::Begin(float x) const {
    float top = HalfWidth(0), low = HalfWidth(1);
    return low > top ? std::max(0.0f, (std::abs(x) - top) / (low - top)) : 0;
}

void SlopePart::Build(MeshBuilder& b) const {
    b.Use("Tile", tileTint);
    float low = HalfWidth(1), down = b.perMetre() * run * 1.1f;
    int across = fine ? 14 : little() ? 5 : 8, along = fine ? 7 : little() ? 3 : 5;
    b.Sheet(
        across, along, [&](float u, float v) { return Point((u * 2 - 1) * HalfWidth(v), v); },
        {low * 2 * b.perMetre(), down}, true);

    // The cap comes before the cast, since a float too big for an int has no defined result. By
    // default 3 / 0.26 gives 11, so 23 rows run from -11 to 11.
    int rows = int(std::min(low / tileStep, 1e6f));  // far too many are told by the builder
    Dice dice(rows + 3);
    for (int i = -rows; i <= rows; i++) {
        float x = float(i) * tileStep, from = Begin(x);
        // Near a hip's corner the rest of the row would be too short to draw; its drip tile goes
        // with it, and no dice are rolled for it.
        if (from > 0.93f) continue;
        b.Use("Tile", tileTint * (0.85f + 0.3f * dice.Roll()));
        // A row cut short takes a shorter piece of the picture, so the tiles keep their scale; the
        // shift by row number keeps neighbours from looking alike.
        Vector2 uv{0.25f, down * (1 - from)}, uvFrom{float(i) * 0.13f, 0};
        if (!fine) {
            LayPlainRow(b, x, from, uv, uvFrom);
            continue;
        }
        LayRow(b, x, from, uv, uvFrom);
        // A drip tile fills the gap to the next row, so the last row has none.
        if (i < rows) LayDripTile(b, x + tileStep / 2);
    }
    LayUnderside(b);
}

void SlopePart::LayPlainRow(MeshBuilder& b, float x, float from, Vector2 uv, Vector2 uvFrom) const {
    b.Sheet(
        2, little() ? 2 : 3,
        [&](float u, float v) {
            // Two divisions across give u = 0, 0.5 and 1, and the middle one is raised into a
            // tent. An odd number of divisions would have no 0.5, and the row would lie flat.
            return Point(x, from + (1 - from) * v) +
                   Vector3{(u * 2 - 1) * tileRadius, u == 0.5f ? tileRadius * 1.2f : 0, 0};
        },
        uv, true, nullptr, uvFrom);
}

void SlopePart::LayRow(MeshBuilder& b, float x, float from, Vector2 uv, Vector2 uvFrom) const {
    b.Sheet(
        4, 5,
        [&](float u, float v) {
            // The angle goes from -90 to 90 degrees, which makes a half round open below, its
            // crown 1.15 radii above the slope.
            float a = (u - 0.5f) * pi;
            return Point(x, from + (1 - from) * v) +
                   Vector3{std::sin(a), std::cos(a) * 1.15f, 0} * tileRadius;
        },
        uv, true, nullptr, uvFrom);
    b.Use("Plaster", Paint(0x7F8A96, 0.62f));
    // The lathe's upright axis is tipped to lie along z, so the cap closes the row's end at the
    // eave.
    b.At(Point(x, 1) + Vector3{0, 0.02f, 0.012f}, {90, 0, 0}, Vector3::one, [&] {
        b.Lathe({{tileRadius * 1.1f, -0.02f}, {tileRadius, 0.004f}, {0, 0.012f}}, 7, true, {0.01f, 0.01f});
    });
}

void SlopePart::LayDripTile(MeshBuilder& b, float x) const {
    Vector3 at = Point(x, 1) + Vector3{0, -0.02f, 0.01f};
    float half = tileStep * 0.3f;
    // Changes the tint alone: the material is still the one LayRow chose for its end cap.
    b.Tint(Paint(0x6A7480, 0.5f));
    b.Quad(at + Vector3{-half, 0.02f, 0}, at + Vector3{-half * 0.55f, -0.08f, 0},
           at + Vector3{half * 0.55f, -0.08f, 0}, at + Vector3{half, 0.02f, 0});
}

void SlopePart::LayUnderside(MeshBuilder& b) const {
    // The boards begin where the overhang does: with under = 0.95 and run = 3 that is t = 0.68. An
    // overhang longer than the run starts at the ridge.
    float low = HalfWidth(1), seen = std::max(0.0f, 1 - under / run);
    b.Use("Wood", Paint(0xB08A68, 0.8f));
    b.Sheet(little() ? 4 : 10, little() ? 1 : 3,
            [&](float u, float v) {
                float t = seen + (1 - seen) * v;
                return Point((u * 2 - 1) * HalfWidth(t), t) - Vector3{0, 0.09f, 0.02f};
            },
            {low * 2 * b.perMetre(), under * b.perMetre()});
    // A narrow upright strip closes the gap between the boards and the tiles along the eave.
    b.Sheet(little() ? 5 : 14, 1,
            [&](float u, float v) {
                return Point((u * 2 - 1) * low, 1) + Vector3{0, -0.1f + 0.1f * v, -0.005f};
            },
            {low * 2 * b.perMetre(), 0.2f});
    if (!fine) return;
    b.Tint(Paint(0xB5704C, 0.8f));
    int rafters = int(low / 0.3f);
    for (int i = -rafters; i <= rafters; i++) {
        // On a hipped roof the outer rafters start at the slanting side instead of at the wall,
        // and those that would begin at 0.9 or later are dropped.
        float x = float(i) * 0.3f + 0.02f, from = std::max(seen, Begin(x));
        if (from < 0.9f)
            b.Beam(Point(x, from) - Vector3{0, 0.15f, 0}, Point(x, 0.975f) - Vector3{0, 0.15f, 0}, 0.075f,
                   0.085f, 0);
    }
}

void RidgePart::Build(MeshBuilder& b) const {
    float half = length / 2, thick = std::min(1.0f, height / 0.2f);  // a little roof has a slender ridge
    int across = thick < 0.5f ? 8 : 16, points = thick < 0.5f ? 3 : 7;
    auto rise = [&](float x) {
        float u = std::abs(x) / half;
        return lift * u * u * u;
    };
    b.Use("Plaster", Paint(0xA9A79A, 0.62f));
    // Mirroring x together with the side keeps the order of the corners, so both faces look
    // outward.
    for (float side : {1.0f, -1.0f})
        b.Sheet(across, 1,
                [&](float u, float v) {
                    float x = (u * 2 - 1) * half * side;
                    return Vector3{x, rise(x) + v * height, side * 0.11f * thick};
                },
                {length * b.perMetre(), height * b.perMetre()});
    b.Use("Tile", Paint(0x98A0A8, 0.75f));
    b.Sheet(
        across, thick < 0.5f ? 2 : 4,
        [&](float u, float v) {
            float x = (u * 2 - 1) * half, a = (v - 0.5f) * pi;
            return Vector3{x, rise(x) + height + std::cos(a) * 0.085f * thick, -std::sin(a) * 0.15f * thick};
        },
        {length * b.perMetre(), 0.3f});
    if (tail <= 0) return;
    // The steepness of the cubic rise at its end. The tails set out with it, so they go on from
    // the ridge without a kink before their square term curls them up.
    float slope = 3 * lift / half;
    for (float end : {-1.0f, 1.0f})
        for (float prong : {-1.0f, 1.0f}) {
            std::vector<Vector3> prongs;
            for (int i = 0; i <= points; i++) {
                float t = float(i) / float(points);
                prongs.push_back({end * (half - 0.05f + tail * t),
                                  rise(half) + height * 0.75f + tail * (slope * t + 0.75f * t * t),
                                  prong * (0.02f + 0.13f * t) * thick});
            }
            b.Tube(prongs, 0.1f * thick, 0.012f * thick, thick < 0.5f ? 4 : 5);
        }
}

void RoofPart::Build(MeshBuilder& b) const {
    // Named in full, as a plain Build would call this method again without end.
    SlopePart::Build(b);
    SlopePart behind = *this;
    // An unseen back is laid plain, and with a run under 0.6 it then counts as little and gets
    // still fewer triangles.
    behind.fine = fine && back;
    b.At({}, {0, 180, 0}, Vector3::one, [&] { behind.SlopePart::Build(b); });
    float thick = tileRadius / 0.065f;
    for (float end : {-1.0f, 1.0f})
        for (float side : {-1.0f, 1.0f}) {
            std::vector<Vector3> edge;
            int pieces = little() ? 3 : 6;
            for (int i = 0; i <= pieces; i++) {
                // The verge follows the front slope's side; flipping z gives the one behind.
                Vector3 p = Point(end * length / 2 * 0.995f, float(i) / float(pieces));
                edge.push_back({p.x, p.y + 0.05f * thick, p.z * side});
            }
            b.Use("Tile", rollTint);
            b.Tube(edge, 0.09f * thick, 0.09f * thick, little() ? 4 : 5);
            b.Use("Wood", Paint(0x7A3A26, 0.7f));
            Vector3 below{0, 0.2f * thick, 0};
            for (size_t i = 0; i + 1 < edge.size(); i++)
                b.Beam(edge[i] - below, edge[i + 1] - below, 0.05f * thick, 0.24f * thick, 0);
        }
    if (ridgeHeight <= 0) return;
    RidgePart ridge;
    // The ridge takes the slopes' own ridgeLift, and both rise with the cube of x, so the wall
    // follows the tiles' upper edge; it is sunk by 0.1 to leave no gap.
    ridge.length = length * 0.985f, ridge.lift = ridgeLift, ridge.height = ridgeHeight, ridge.tail = tail;
    b.At({0, -0.1f, 0}, {}, Vector3::one, [&] { ridge.Build(b); });
}

void HipRoofPart::Build(MeshBuilder& b) const {
    for (int side = 0; side < 4; side++) {
        SlopePart slope = *this;
        slope.length = side & 1 ? depth : length;
        // Each slope widens by one run at either side, which cuts its sides at 45 degrees, where
        // the next slope meets it. A top of 6 by 0.1 with a run of 3 has eaves of 12 and 6.1.
        slope.eaveLength = slope.length + run * 2;
        // The four tops must meet level, so the ridge's ends may not turn up here.
        slope.ridgeLift = 0;
        slope.fine = fine && (side == 0 || back);
        b.At({}, {0, float(side) * 90, 0}, Vector3::one, [&] {
            b.At({0, 0, (side & 1 ? length : depth) / 2}, {}, Vector3::one,
                 [&] { slope.SlopePart::Build(b); });
        });
    }
    SlopePart edge = *this;
    edge.eaveLength = length + run * 2;
    edge.ridgeLift = 0;
    for (float x : {-1.0f, 1.0f})
        for (float z : {-1.0f, 1.0f}) {
            std::vector<Vector3> rib;
            for (int i = 0; i <= 8; i++) {
                float t = float(i) / 8;
                // This x equals HalfWidth(t), so u stays 1 and the rib runs along the slope's cut
                // side, with the full lift of the corner.
                Vector3 p = edge.Point(length / 2 + run * t, t);
                rib.push_back({x * p.x, p.y + 0.07f, z * (depth / 2 + p.z)});
            }
            // The last step's direction carries the rib past the eave by two more points, each
            // raised further, for the upturned tip.
            Vector3 way = (rib[8] - rib[7]).Normalized();
            rib.push_back(rib[8] + way * 0.16f + Vector3{0, 0.06f, 0});
            rib.push_back(rib[8] + way * 0.3f + Vector3{0, 0.2f, 0});
            b.Use("Tile", rollTint);
            b.Tube(rib, 0.1f, 0.035f, 6);
            b.Use("Lacquer", Paint(0x3F6B5E, 0.9f));
            for (size_t i = 5; i < 8; i++) b.Ball(rib[i] + Vector3{0, 0.13f, 0}, {0.05f, 0.08f, 0.05f}, 6, 4);
        }
}

void GablePart::Build(MeshBuilder& b) const {
    b.Use(material, color());
    // An even number puts a seam at z = 0, where the roof's two curves meet in a peak; an odd one
    // would cut the peak off.
    constexpr int strips = 8;
    for (float side : {-1.0f, 1.0f})
        for (int i = 0; i < strips; i++) {
            float z0 = depth * (float(i) / strips - 0.5f), z1 = depth * (float(i + 1) / strips - 0.5f),
                  x = side * width / 2;
            // At x = 0 the curve has no lift, which leaves the bare fall; 0.06 less keeps the wall
            // under the tiles. Past the run the height stays that of the eave.
            auto top = [&](float z) { return Point(0, std::min(1.0f, std::abs(z) / run)).y - 0.06f; };
            Vector3 a{x, -drop, z0}, c{x, -drop, z1}, d{x, top(z1), z1}, e{x, top(z0), z0};
            if (side > 0)
                b.Quad(c, a, e, d, {-z1 * b.perMetre(), drop * b.perMetre()});
            else
                b.Quad(a, c, d, e, {z0 * b.perMetre(), drop * b.perMetre()});
        }
}

}  // namespace Engine
