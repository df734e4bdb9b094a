#include "framework/core/values/RandomHelper.h"

#include <algorithm>
#include <numeric>

namespace Module::RandomHelper {

bool RandomBool() {
    return Engine::Random::Range(0, 2) == 0;
}

int RandomSymbol() {
    return Engine::Random::Range(0, 2) == 0 ? -1 : 1;
}

bool RandomValue(float chance) {
    if (chance == 1) return true;
    if (chance == 0) return false;
    return chance >= Engine::Random::Range(0.0f, 1.0f);
}

Vector3 RandomVector3(const Vector3& min, const Vector3& max) {
    float x = Engine::Random::Range(min.x, max.x), y = Engine::Random::Range(min.y, max.y);
    return {x, y, Engine::Random::Range(min.z, max.z)};
}

int RandomWeight(const std::vector<float>& weights) {
    float sum = 0;
    for (float weight : weights) sum += std::max(weight, 0.0f);
    if (sum == 0) return -1;
    float drawn = Engine::Random::Range(0.0f, sum), from = 0;
    int last = -1;
    for (int i = 0; i < int(weights.size()); i++) {
        if (weights[i] <= 0) continue;
        last = i;
        if (drawn < from + weights[i]) return i;
        from += weights[i];
    }
    return last;  // the draw hit the very end
}

std::vector<int> RandomSeveralWeight(std::vector<float> weights, int count) {
    std::vector<int> chosen;
    if (count >= int(weights.size())) {
        chosen.resize(weights.size());
        std::iota(chosen.begin(), chosen.end(), 0);
        return chosen;
    }
    while (int(chosen.size()) < count) {
        int index = RandomWeight(weights);
        if (index < 0) break;
        weights[index] = 0;
        chosen.push_back(index);
    }
    return chosen;
}

}  // namespace Module::RandomHelper
