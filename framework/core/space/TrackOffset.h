#pragma once

#include <functional>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Scalar.h"

namespace Module {
using namespace Engine;

// The way covered after x seconds.
using IEquation = std::function<float(float x)>;

struct UnivariateEquation {
    float a, b;
    float operator()(float x) const { return a * x + b; }
};
struct UnivariateQuadraticEquation {
    float a, b, c;
    float operator()(float x) const { return c + (a * x * x + b * x); }
};

// How far a track leaves its straight way, in its own space (z ahead, y up), at this part of its period.
using ITrackOffset = std::function<Vector3(float percent)>;

// By a curve for each axis; one without keys is 0 everywhere.
struct XYZOffset {
    Curve xOffset, yOffset, zOffset;
    Vector3 operator()(float percent) const {
        return {xOffset.Evaluate(percent), yOffset.Evaluate(percent), zOffset.Evaluate(percent)};
    }
    static XYZOffset GetDefaultOffset(float time) {
        Curve none = Curve::Linear(0, 0, time, 0);
        return {none, none, none};
    }
    // One hump.
    static Curve GetMountine(float top, float topTime, float totalTime) {
        return {{{0, 0, 0, 0}, {topTime, top, 0, 0}, {totalTime, 0, 0, 0}}};
    }
};

// Around the way once a period.
struct CircleOffset {
    CircleOffset(float radius, const Vector3& axi)
        : radius(radius), convertQua(Quaternion::Euler(axi.Normalized() * 90)) {}
    Vector3 operator()(float percent) const {
        float angle = 2 * pi * percent;
        return convertQua * Vector3{std::cos(angle), 0, std::sin(angle)} * radius;
    }

    float radius;
    Quaternion convertQua;
};

struct MultipleOffset {
    std::vector<ITrackOffset> offset;
    Vector3 operator()(float percent) const {
        Vector3 sum;
        for (auto& one : offset) sum += one(percent);
        return sum;
    }
};

}  // namespace Module
