#pragma once

#include "engine/object/Classes.h"

namespace Engine {

class Director;

// A kind of part that the game adds to timelines: a known class with described fields, which the timeline
// writes. References in them are paths below the director. Each director has its own.
class TimelineBehaviour : public Object {
    LAMPLIT_OBJECT(TimelineBehaviour, ())

public:
    // In each frame of its part, when all poses are made; with what its track is bound to, maybe null, and
    // the seconds since the part began.
    virtual void Process(Director& director, Object* bound, float seconds) {}
};

}  // namespace Engine
