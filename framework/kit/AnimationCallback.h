#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/object/Callback.h"
#include "engine/object/Component.h"

namespace Module {
using namespace Engine;

class IAnimaotr;

// Stands beside an agent's animator and passes on what its clips tell: [0.4, "OnAnimationCallback"].
class AnimationCallback : public Component {
    LAMPLIT_OBJECT(AnimationCallback, (Component), OnAnimationCallback)

public:
    Ref<IAnimaotr> agent;                                   // above it
    Event<const AnimationEvent&, int> onAnimationCallback;  // with the event's index in its clip

    void OnAnimationCallback(const AnimationEvent& animationEvent);
    void OnCreated() override;
};

}  // namespace Module
