/*
 * Builds hanging things as grids: each Build chooses a material and hands Sheet one function for
 * the position and one for the colour at u across and v along. In cloth, robe and ribbon, v runs
 * from where they hang or begin to the far end, and the colour's alpha holds the sway, which grows
 * with v squared so that the start stays still. The thread runs upwards instead, and its alpha
 * fades it out.
 */
#include "engine/render/shape/Cloths.h"

#include "engine/math/Scalar.h"
#include "engine/render/shape/Noise.h"

namespace Engine {

// Folds catch the light on one side.
static float FoldLight(float wave) {
    return 0.62f + 0.5f * (0.5f + 0.5f * wave);
}

void ClothPart::Build(MeshBuilder& builder) const {
    builder.Use(material, color());
    Vector3 way = to - from, out = Vector3::Cross(way, Vector3::up).Normalized();
    // Folds grow in number with the width up to 1.2 and are stretched beyond it.
    float width = way.Length(), waves = 17 * std::min(width, 1.2f), dropTo = endDrop.value_or(drop);
    Color top = color(), low = end ? Paint(*end, strength, sway) : top;
    auto point = [&](float u, float v) {
        // Tearing shortens whole columns: with torn 0.5 and a noise of 0.4, v = 1 reaches only 0.8
        // of the drop.
        float down = v * (1 - torn * Noise::Layers(u * 0.98f, 0.3f, 7, 3, 3, seed));
        // Lean and folds start at 0, so the upper edge stays on its line; halfway down, the lean
        // has a quarter of its effect.
        return from + way * u + Vector3{0, -(drop + (dropTo - drop) * u) * down, 0} + lean * (down * down) +
               out * (folds * down * std::sin(u * waves + float(seed) + v * 1.5f));
    };
    auto tints = [&](float u, float v) {
        // The same wave as the folds, shifted by 1.2, so that the light falls beside the crest and
        // not on it.
        float fold = folds > 0
                         ? 0.8f + 0.35f * (0.5f + 0.5f * std::sin(u * waves + float(seed) + v * 1.5f + 1.2f))
                         : 1;
        Color c = Color::Lerp(top, low, v) * fold;
        c.a = std::max(sway, 0.05f) * v * v;
        return c;
    };
    int across = std::clamp(int(width / 0.08f), folds > 0 ? 6 : 1, 24);
    builder.Sheet(across, std::clamp(int(drop / 0.12f), 3, 12), point,
                  whole ? Vector2{-1, 1} : Vector2{width * builder.perMetre(), drop * builder.perMetre()},
                  true, tints, whole ? Vector2{1, 0} : Vector2{});
}

void RobePart::Build(MeshBuilder& builder) const {
    builder.Use(material, color());
    Color top = color(), low = end ? Paint(*end, strength, sway) : top;
    float gap = open * toRadians, shift = float(seed), count = float(foldCount);
    // Angle 0 is +z, so an opening of 30 degrees leaves out 330 to 30 there.
    auto angle = [&](float u) { return gap + (2 * pi - 2 * gap) * u; };
    auto point = [&](float u, float v) {
        float a = angle(u), down = v * (1 - torn * Noise::Layers(u * 0.98f, 0.2f, 15, 3, 3, seed)),
              s = std::sin(a), c = std::cos(a);
        // With flare 2, halfway down has a quarter of the widening: 0.1 to 0.35 gives about 0.16.
        float r = radius + (hem - radius) * std::pow(down, flare);
        r *=
            1 + folds * down * std::sin(a * count + shift) + (torn > 0 ? 0.03f * std::sin(a * 29) * down : 0);
        // The sine is greatest at the sides, and -c is above 0 at the back only.
        float fall = shoulders * (1 - down) * (1 - down) * std::abs(s),
              behind = train * std::max(0.0f, -c) * down * down * down * down;
        return Vector3{s * r, -length * down - fall, c * r * (flat + (1 - flat) * down) - behind};
    };
    auto tints = [&](float u, float v) {
        Color c = Color::Lerp(top, low, v) * (folds > 0 ? FoldLight(std::sin(angle(u) * count + shift)) : 1);
        c.a = std::max(sway, 0.02f) * v * v;
        return c;
    };
    int around = std::clamp(foldCount, 4, 14) * 4;
    // A whole number of repeats lets the pattern meet itself where the robe closes.
    float wide = std::round(std::max(1.0f, 2 * pi * std::max(radius, hem) * builder.perMetre()));
    builder.Sheet(around, std::clamp(int(length / 0.1f), 3, 10), point, {wide, length * builder.perMetre()},
                  true, tints);
}

void RibbonPart::Build(MeshBuilder& builder) const {
    builder.Use(material, color());
    Color top = color(), low = end ? Paint(*end, strength, sway) : top;
    int last = int(points.size()) - 1;
    // The first and last point stand in for neighbours that the end spans lack.
    auto at = [&](int i) { return points[size_t(std::clamp(i, 0, last))]; };
    auto curve = [&](float v) {  // through all points, smoothly
        float t = v * float(last);
        // v = 1 belongs to the last span, with k = 1, which gives its end point c.
        int i = std::min(int(t), last - 1);
        float k = t - float(i);
        Vector3 a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
        return (b * 2 + (c - a) * k + (a * 2 - b * 5 + c * 4 - d) * (k * k) +
                (b * 3 - a - c * 3 + d) * (k * k * k)) *
               0.5f;
    };
    float length = 0;
    for (int i = 0; i < last; i++) length += Vector3::Distance(at(i), at(i + 1));
    auto point = [&](float u, float v) {
        Vector3 way = curve(std::min(1.0f, v + 0.01f)) - curve(std::max(0.0f, v - 0.01f)),
                side = Vector3::Cross(front, way).Normalized();
        return curve(v) + side * ((0.5f - u) * (width + (endWidth.value_or(width) - width) * v));
    };
    auto tints = [&](float, float v) {
        Color c = Color::Lerp(top, low, v);
        c.a = sway * v * v;
        return c;
    };
    builder.Sheet(1, std::clamp(last * 3, 3, 24), point,
                  whole ? Vector2{1, 1} : Vector2{width * builder.perMetre(), length * builder.perMetre()},
                  false, tints);
}

void ThreadPart::Build(MeshBuilder& builder) const {
    builder.Use("Thread", tint ? color() : Paint(0xE0E8F0, 1));
    Color silk = builder.tinted();
    constexpr float room = 5;  // the material shows it in the middle, and nothing beside it
    const float half = radius * room;
    for (Vector3 side :
         {Vector3{half, 0, 0}, Vector3{0, 0, half}})  // two, crossed, to be seen from everywhere
        builder.Sheet(
            1, 4,
            [&](float u, float v) {
                return lean * v + Vector3{0, length * v, 0} + side * (u * 2 - 1);
            },
            {1, 1}, false,
            [&](float, float v) {
                Color c = silk;
                // From a quarter at the foot to nothing at the top.
                c.a = fades ? 0.25f * (1 - v) * (1 - v) : 1;
                return c;
            });
}

}  // namespace Engine
