#pragma once

#include "engine/animation/Roster.h"

namespace Engine {

class Animator;
class Director;
class SceneObject;

// Moves everything that clips and timelines move, once a frame: first the directors' time, then all poses,
// then what follows other things, and at last the calls that clips, states and markers make, when nothing is
// half-way any more.
class Animation {
public:
    static void Update(float seconds);  // by the frame
    static void Clear();

    // Whether anyone sees an object or what is below it; animators save the pose where nobody does. Absent:
    // all is seen.
    static bool (*isSeen)(const SceneObject& object);

private:
    friend class Animator;
    friend class Director;
    static Roster<Animator> animators;
    static Roster<Director> directors;
};

void AddAnimationClasses();

}  // namespace Engine
