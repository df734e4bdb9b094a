#pragma once

#include <algorithm>
#include <cmath>

namespace Engine {

// How many sixtieths of a second a frame lasts, at least one: what is done a bit at a time is over as soon,
// however many frames a second there are.
inline int Sixtieths(float seconds) {
    return std::max(int(std::lround(seconds * 60)), 1);
}

// For what needn't be done in each frame: comes every so many sixtieths of a second.
class Beat {
public:
    explicit Beat(int sixtieths) : every(sixtieths) {}
    bool Comes(float seconds) {  // in each frame, with its length
        since += Sixtieths(seconds);
        return since >= every && (since = 0, true);
    }

private:
    int every, since = 0;
};

}  // namespace Engine
