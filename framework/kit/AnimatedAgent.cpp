/*
 * Takes an agent's time from the speed of its animator. The scaled values are the game's
 * multiplied by that speed, so a delta of 0.02 at speed 0.5 gives 0.01, while the unscaled delta
 * leaves the speed out. Setting the time scale writes the animator's speed, at once or through a
 * tween.
 */
#include "framework/kit/AnimatedAgent.h"

#include "engine/animation/Animator.h"
#include "engine/time/Tween.h"
#include "framework/core/time/TimeHelper.h"

namespace Module {

float AnimatedAgent::timeScale() const {
    return TimeHelper::timeScale() * animator().speed;
}

float AnimatedAgent::GetDelatime(bool ignorePause) const {
    return (ignorePause ? TimeHelper::deltaTimeIgnorePause() : TimeHelper::deltaTime()) * animator().speed;
}

float AnimatedAgent::GetUnscaleDelatime(bool ignorePause) const {
    return ignorePause ? TimeHelper::unscaledDeltaTimeIgnorePause() : TimeHelper::unscaledDeltaTime();
}

void AnimatedAgent::SetTimescale(float scale) {
    animator().speed = scale;
}

Tween& AnimatedAgent::SetTimescale(float scale, float time) {
    Ref<Animator> body = animator();
    return Tweens::To<float>([body] { return body->speed; }, [body](float speed) { body->speed = speed; },
                             scale, time)
        .With(*body);
}

}  // namespace Module
