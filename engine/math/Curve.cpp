#include "engine/math/Curve.h"

#include <algorithm>

namespace Engine {

float Curve::Evaluate(float time) const {
    if (keys.empty()) return 0;
    if (time <= keys.front().time) return keys.front().value;
    if (time >= keys.back().time) return keys.back().value;
    auto next =
        std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& k) { return t < k.time; });
    const Key &a = *(next - 1), &b = *next;
    float span = b.time - a.time;
    float t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.outTangent +
           (3 * t2 - 2 * t3) * b.value + (t3 - t2) * span * b.inTangent;
}

Curve Curve::Linear(float fromTime, float fromValue, float toTime, float toValue) {
    float slope = toTime > fromTime ? (toValue - fromValue) / (toTime - fromTime) : 0;
    return {{{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}}};
}

Curve Curve::EaseInOut(float fromTime, float fromValue, float toTime, float toValue) {
    return {{{fromTime, fromValue, 0, 0}, {toTime, toValue, 0, 0}}};
}

void Curve::SmoothTangents() {
    for (size_t i = 0; i < keys.size(); i++) {
        const Key &before = keys[i ? i - 1 : 0], &after = keys[std::min(i + 1, keys.size() - 1)];
        float span = after.time - before.time;
        keys[i].inTangent = keys[i].outTangent = span > 0 ? (after.value - before.value) / span : 0;
    }
}

}  // namespace Engine
