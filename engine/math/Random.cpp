#include "engine/math/Random.h"

namespace Engine {

static thread_local uint64_t state = 0x9E3779B97F4A7C15u;

void Random::Seed(uint64_t seed) {
    state = seed;
    state = Next();  // mixed, or neighbouring seeds would give one stream, a step apart
}

uint64_t Random::Next() {  // splitmix64
    uint64_t z = state += 0x9E3779B97F4A7C15u;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9u;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EBu;
    return z ^ (z >> 31);
}

float Random::Range(float min, float max) {
    return min + (max - min) * float(Next() >> 40) / float((1 << 24) - 1);
}

int Random::Range(int min, int max) {
    if (max <= min) return min;
    return int(int64_t(min) + int64_t(Next() % uint64_t(int64_t(max) - min)));
}

}  // namespace Engine
