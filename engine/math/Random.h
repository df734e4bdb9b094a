#pragma once

#include <cstdint>

namespace Engine {

// The one source of chance, seeded once at start so that a run can be repeated.
class Random {
public:
    static void Seed(uint64_t seed);
    static uint64_t Next();
    // From min up to and including max.
    static float Range(float min, float max);
    // From min up to, not including, max; min when the range is empty.
    static int Range(int min, int max);
};

}  // namespace Engine
