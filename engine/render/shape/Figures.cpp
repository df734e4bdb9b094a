/*
 * Builds bodies and blades from rods, balls and bent sheets. Use sets the material and colour for
 * the shapes after it, so it must come first and again after each change, as in the hand, where
 * each finger ends in a claw of another material. Sheets get a function that turns u and v into a
 * position.
 */
#include "engine/render/shape/Figures.h"

#include "engine/math/Scalar.h"

namespace Engine {

void FingerPart::Build(MeshBuilder& builder) const {
    builder.Use(material, color());
    float last = float(points.size() - 1);
    // Divides by the number of rods, so it needs two points. Three points from 0.013 to 0.01 give
    // 0.0115 in the middle.
    auto thick = [&](size_t i) { return radius + (endRadius - radius) * float(i) / last; };
    for (size_t i = 0; i + 1 < points.size(); i++) {
        builder.Rod(points[i], points[i + 1], thick(i), thick(i + 1), sides, false);
        builder.Ball(points[i], Vector3::one * (thick(i) * 1.09f), sides, 6);
    }
    builder.Ball(points.back(), Vector3::one * endRadius, sides, 6);
}

void LimbPart::Build(MeshBuilder& builder) const {
    builder.Use(material, color());
    // Crossing with a slanted vector gives a side for limbs along any of the axes; only a limb
    // along that very slant has none.
    Vector3 way = (to - from).Normalized(), x = Vector3::Cross(way, Vector3{0.1f, 0.2f, 1}).Normalized(),
            y = Vector3::Cross(way, x);
    builder.Sheet(
        8, 6,
        [&](float u, float v) {
            // The radius is multiplied by about 0.82 at the start, 1.1 near the middle and 0.8 at
            // the end.
            float a = u * 2 * pi, r = (radius + (endRadius - radius) * v) *
                                      (0.8f + 0.3f * std::sin(pi * std::min(1.0f, v * 1.05f + 0.02f)));
            return from + (to - from) * v + x * (std::cos(a) * r) + y * (std::sin(a) * r * flat);
        },
        {0.4f, 0.8f}, true, [&](float, float v) { return color() * (0.75f + 0.35f * v); });
}

void HandPart::Build(MeshBuilder& builder) const {
    LimbPart palm;
    palm.material = material, palm.tint = tint, palm.strength = strength;
    palm.to = {0, 0, 0.13f}, palm.radius = 0.045f, palm.endRadius = 0.06f;
    palm.Build(builder);
    for (int i = 0; i < 5; i++) {  // the first one is the thumb
        float side = float(i - 2) * 0.5f;
        // `side` runs from -1 to 1, so outer fingers start further back: 0.12 in the middle, 0.1
        // for the last.
        Vector3 root{side * 0.045f, 0, 0.12f - 0.02f * std::abs(side)},
            way = Vector3{side * spread, 0, 1}.Normalized();
        if (i == 0) root = {-0.05f, 0, 0.04f}, way = Vector3{-0.9f, 0, 0.6f}.Normalized();
        // Each joint bends further down than the one before, by curl and then by 0.8 of it.
        Vector3 middle = (way - Vector3{0, curl, 0}).Normalized(),
                tip = (middle - Vector3{0, curl * 0.8f, 0}).Normalized();
        Vector3 first = root + way * 0.15f - Vector3{0, curl * 0.03f, 0}, second = first + middle * 0.14f;
        builder.Use(material, color());
        builder.Rod(root, first, 0.016f, 0.013f, 5, false);
        builder.Rod(first, second, 0.015f, 0.011f, 5, false);
        builder.Ball(first, Vector3::one * 0.018f, 6, 4);
        builder.Ball(second, Vector3::one * 0.015f, 6, 4);
        builder.Use("Cloth", Paint(claws, 0.9f));
        builder.Rod(second, second + tip * 0.15f, 0.0125f, 0.002f, 5, false);
    }
}

void MaskPart::Build(MeshBuilder& builder) const {
    builder.Use(material, color());
    builder.Sheet(
        12, 12,
        [&](float u, float v) {
            float a = (0.5f - u) * 2.3f, b = (0.5f - v) * 2, side = (u - 0.5f) * 13;
            float wide =
                0.215f * std::sqrt(std::max(0.0f, 1 - b * b * 0.62f)) * (1 - 0.22f * std::max(0.0f, -b));
            // The ridge rises slowly from v = 0.1 to 0.5 and ends abruptly between 0.52 and 0.6.
            float bridge = nose * std::exp(-side * side) * SmoothStep(-0.15f, 0.25f, v - 0.25f) *
                           (1 - SmoothStep(0.52f, 0.6f, v));
            return Vector3{
                std::sin(a) * wide * 1.12f, b * 0.27f,
                0.03f + std::cos(a) * 0.19f * std::sqrt(std::max(0.0f, 1 - b * b * 0.35f)) + bridge};
        },
        {1, 1});
}

void BladePart::Build(MeshBuilder& builder) const {
    builder.Use(material, color());
    auto taper = [&](float v) {
        float left = (1 - v) / point;
        // Is 1 where the tip begins, so the edge has no step, and bulges on the way: halfway
        // through, 0.59 is left.
        return v > 1 - point ? left * (1.35f - 0.35f * left) : 1;
    };
    for (float face : {-1.0f, 1.0f})
        for (float edge : {-1.0f, 1.0f}) {
            float light = edge < 0 ? 1.5f : 0.42f;
            builder.Sheet(
                1, 14,
                [&](float u, float v) {
                    // Thickest at u = 0, the ridge, and 0 at u = 1, the edge.
                    float half = width / 2 * (1 - 0.3f * v) * taper(v),
                          thick = thickness / 2 * (1 - u) * std::min(1.0f, (1 - v) / point);
                    return Vector3{edge * u * half, length * v, face * thick};
                },
                {0.1f, 1}, face * edge < 0,
                [&](float, float v) { return color() * (light * (0.55f + 0.65f * v)); });
        }
}

}  // namespace Engine
