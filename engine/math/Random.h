#pragma once

#include <cstdint>

namespace Engine {

// The one source of chance, seeded once at start so that a run can be repeated. Other threads have their own.
class Random {
public:
    static void Seed(uint64_t seed);
    static uint64_t Next();
    // From min up to and including max.
    static float Range(float min, float max);
    // From min up to, not including, max; min when the range is empty.
    static int Range(int min, int max);
};

// Chance for what is only seen, which must not change what happens: the same seed gives the same tree on
// every machine and in every run.
class Dice {
public:
    explicit Dice(int seed) : state(uint32_t(seed) * 2654435761u + 12345u) {}
    float Roll() {
        state ^= state << 13, state ^= state >> 17, state ^= state << 5;
        return float(state & 0xffffff) / 16777216.0f;
    }
    float Roll(float from, float to) { return from + (to - from) * Roll(); }

private:
    uint32_t state;
};

}  // namespace Engine
