/*
 * Advance scales the frame's seconds and adds to both sums; Reset restores the defaults, time
 * scale and wall clock included.
 */
#include "engine/time/Time.h"

namespace Engine {

Time::Now Time::now;
std::function<Time::WallClock::time_point()> Time::clock;

void Time::Advance(float unscaledSeconds) {
    now.unscaled = unscaledSeconds;
    now.scaled = unscaledSeconds * now.scale;
    now.unscaledSum += now.unscaled;
    now.scaledSum += now.scaled;
    now.frame++;
}

void Time::Reset() {
    now = {};
    clock = nullptr;
}

}  // namespace Engine
