#pragma once

#include "engine/math/Quaternion.h"

namespace Engine {

// Private to this room: how something sounds at the ear.
struct Sound {
    float gain = 1;
    float pitch = 1;
    float treble = 1;  // what the low-pass leaves of the high tones
    float reverb = 0;
    Vector3 direction;  // as the ear has it, one metre away
    float radius = 0;   // there: the greater, the less it has a direction
    bool loop = false;
    bool placed = false;  // both channels come from the direction
};

struct Ear {
    Vector3 position;
    Quaternion rotation;
    float zoneReverb = 0, ownReverb = 0;  // of the place, and of what the ear carries along; one of them is 0
};

}  // namespace Engine
