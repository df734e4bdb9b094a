#pragma once

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/math/Scalar.h"

namespace Engine {

// Hears one channel as broadcasters measure it (K-weighting): the lowest tones hardly count, those over 2000
// hertz a little more.
class Ear {
public:
    explicit Ear(int samplesPerSecond) : shelf(Shelf(samplesPerSecond)), lows(Lows(samplesPerSecond)) {}
    float Next(float x) { return float(lows.Next(shelf.Next(x))); }

private:
    struct Biquad {
        double b0, b1, b2, a1, a2, first = 0, second = 0;
        double Next(double x) {
            double y = b0 * x + first;
            first = b1 * x - a1 * y + second;
            second = b2 * x - a2 * y;
            return y;
        }
    };
    static Biquad Shelf(int rate) {
        double k = std::tan(pi * 1681.97 / rate), q = 0.70718, high = 1.58486, band = 1.25872;
        double scale = 1 / (1 + k / q + k * k);
        return {(high + band * k / q + k * k) * scale, 2 * (k * k - high) * scale,
                (high - band * k / q + k * k) * scale, 2 * (k * k - 1) * scale, (1 - k / q + k * k) * scale};
    }
    static Biquad Lows(int rate) {
        double k = std::tan(pi * 38.135 / rate), q = 0.50033, scale = 1 / (1 + k / q + k * k);
        return {1, -2, 1, 2 * (k * k - 1) * scale, (1 - k / q + k * k) * scale};
    }
    Biquad shelf, lows;
};

// How loud each tenth of a second is, as the power of both channels.
inline std::vector<double> Tenths(const std::vector<float>& left, const std::vector<float>& right,
                                  int samplesPerSecond) {
    const size_t tenth = size_t(samplesPerSecond) / 10;
    Ear leftEar(samplesPerSecond), rightEar(samplesPerSecond);
    std::vector<double> powers((left.size() + tenth - 1) / tenth);
    for (size_t i = 0; i < left.size(); i++) {
        double l = leftEar.Next(left[i]), r = rightEar.Next(right[i]);
        powers[i / tenth] += (l * l + r * r) / double(tenth);
    }
    return powers;
}

// In loudness units below full scale.
inline float Lufs(double power) {
    return float(-0.691 + 10 * std::log10(std::max(power, 1e-12)));
}

// How loud the loudest fifth of a second is: what a blow or a word is judged by.
inline float Loudness(const std::vector<float>& left, const std::vector<float>& right, int samplesPerSecond) {
    auto powers = Tenths(left, right, samplesPerSecond);
    double most = 0;
    for (size_t i = 0; i < powers.size(); i++)
        most = std::max(most, (powers[i] + (i + 1 < powers.size() ? powers[i + 1] : 0)) / 2);
    return Lufs(most);
}

}  // namespace Engine
