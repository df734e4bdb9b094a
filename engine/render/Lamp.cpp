#include "engine/render/Lamp.h"

#include <cmath>

namespace Engine {

static std::vector<Lamp*> lamps;

void Lamp::OnEnabled() {
    static int count = 0;
    if (phase == 0) phase = float(++count) * 1.7f;
    lamps.push_back(this);
}

void Lamp::OnDisabled() {
    std::erase(lamps, this);
}

const std::vector<Lamp*>& Lamp::all() {
    return lamps;
}

float Lamp::Strength(double seconds) const {
    float t = float(std::fmod(seconds, 3600.0)), s = phase;
    return intensity * (1 + flicker * (std::sin(t * 9.1f + s) * std::sin(t * 5.3f + s * 2) +
                                       0.5f * std::sin(t * 23 + s * 3) * std::sin(t * 3.1f + s)));
}

}  // namespace Engine
