#pragma once

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

namespace Engine {

// Hears one channel as people do, who make little of low tones and nothing of the lowest.
class Ear {
public:
    explicit Ear(int samplesPerSecond) {
        for (float hertz : {20.6f, 20.6f, 107.7f, 737.9f})
            lows.push_back({1 - std::exp(-6.2832f * hertz / float(samplesPerSecond))});
    }
    float Next(float x) {
        for (auto& [share, slow] : lows) {
            slow += (x - slow) * share;
            x -= slow;
        }
        return x * 1.26f;
    }

private:
    struct Low {
        float share, slow = 0;
    };
    std::vector<Low> lows;
};

// How loud the loudest twentieth of a second is, in decibels.
inline float Loudness(const std::vector<float>& left, const std::vector<float>& right, int samplesPerSecond) {
    const size_t moment = size_t(samplesPerSecond) / 20;
    Ear leftEar(samplesPerSecond), rightEar(samplesPerSecond);
    float most = 1e-9f, sum = 0;
    for (size_t i = 0; i < left.size(); i++) {
        float l = leftEar.Next(left[i]), r = rightEar.Next(right[i]);
        sum += (l * l + r * r) / 2;
        if ((i + 1) % moment == 0 || i + 1 == left.size()) most = std::max(most, std::exchange(sum, 0.0f));
    }
    return 10 * std::log10(most / float(moment));
}

}  // namespace Engine
