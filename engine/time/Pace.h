#pragma once

#include <algorithm>
#include <cmath>

namespace Engine {

// How many sixtieths of a second a frame lasts, at least one: what is done a bit at a time is over as soon,
// however many frames a second there are.
inline int Sixtieths(float seconds) {
    return std::max(int(std::lround(seconds * 60)), 1);
}

}  // namespace Engine
