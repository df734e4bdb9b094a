/*
 * Filters sound one sample at a time, with a low, a high and a band output from the same two state
 * values. Set changes the coefficients and leaves that state alone, so the pitch can glide without
 * a click. Call one output per sample, as each call moves the state on.
 */
#pragma once

#include <algorithm>
#include <cmath>

#include "Recipe.h"
#include "engine/math/Scalar.h"

namespace Engine {

// Two poles that may move while sound runs through.
class Filter {
public:
    void Set(float hertz, float resonance = 0.707f) {
        g = std::tan(pi * std::clamp(hertz, 5.0f, samplesPerSecond * 0.45f) / samplesPerSecond);
        k = 1 / resonance;
        scale = 1 / (1 + g * (g + k));
    }
    float Low(float x) { return Run(x), low; }
    float High(float x) { return Run(x), x - k * band - low; }
    // Times k, so that a tone at the centre passes at its own loudness whatever the resonance.
    float Band(float x) { return Run(x), k * band; }

private:
    void Run(float x) {
        float v = x - second;
        band = scale * (g * v + first);
        low = second + g * band;
        first = 2 * band - first;
        second = 2 * low - second;
    }
    float g = 0, k = 1, scale = 1, first = 0, second = 0, band = 0, low = 0;
};

}  // namespace Engine
