/*
 * Passes a clip's event on to the listeners, provided the agent found above it on creation can
 * receive events just then.
 */
#include "framework/kit/AnimationCallback.h"

#include "engine/object/SceneObject.h"
#include "framework/kit/AgentObject.h"

namespace Module {

void AnimationCallback::OnCreated() {
    agent = sceneObject().GetComponentInParent<IAnimaotr>();
}

void AnimationCallback::OnAnimationCallback(const AnimationEvent& animationEvent) {
    if (agent && agent->canReceiveEvent()) onAnimationCallback(animationEvent, animationEvent.index);
}

}  // namespace Module
