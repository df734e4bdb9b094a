#pragma once

#include <vector>

namespace Engine {

// A value over time, drawn through keys with tangents. Before the first key and after the last it holds.
struct Curve {
    struct Key {
        float time = 0, value = 0, inTangent = 0, outTangent = 0;
    };
    std::vector<Key> keys;

    float Evaluate(float time) const;
    float Duration() const { return keys.empty() ? 0 : keys.back().time; }

    static Curve Linear(float fromTime, float fromValue, float toTime, float toValue);
    static Curve EaseInOut(float fromTime, float fromValue, float toTime, float toValue);
    // Keys given as times and values only get tangents that run smoothly through them.
    void SmoothTangents();
};

}  // namespace Engine
