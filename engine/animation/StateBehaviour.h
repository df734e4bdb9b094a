#pragma once

#include "engine/object/Classes.h"

namespace Engine {

class Animator;

// What a layer plays at this moment.
struct AnimatorStateInfo {
    int nameHash = 0, tagHash = 0;
    float normalizedTime = 0;  // 1 is the end; goes on growing
    float length = 0;          // seconds at its present speed
    bool loop = false;

    bool IsName(const std::string& name) const;
    bool IsTag(const std::string& tag) const;
};

// Belongs to a state of a controller ("behaviours") and hears when an animator enters and leaves it. Each
// animator has its own. Entering is told when the state begins to fade in, leaving when nothing of it is seen
// any more; both after the pose is made.
class StateBehaviour : public Object {
    LAMPLIT_OBJECT(StateBehaviour, ())

public:
    virtual void OnStateEnter(Animator& animator, const AnimatorStateInfo& state, int layer) {}
    virtual void OnStateExit(Animator& animator, const AnimatorStateInfo& state, int layer) {}
};

}  // namespace Engine
