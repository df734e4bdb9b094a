/*
 * Starts one animator state and keeps its speed and length in step. Setting either derives the
 * other from the clip's length, and WriteSpeed sends the speed, or 0 during a pause, to the
 * parameter named like the state.
 */
#include "framework/kit/AnimationInfo.h"

#include <cmath>

namespace Module {

AnimationInfo::AnimationInfo(Animator& animator, std::string name, float length, bool isLoop)
    : name(std::move(name)),
      isLoop(isLoop),
      animator(animator),
      clipLength(length),
      shortNameHash(Animator::Hash(this->name)),
      hasSpeedParameter(animator.HasParameter(this->name)),
      _durationTime(length) {
    animationSpeed(1);
}

void AnimationInfo::durationTime(float seconds) {
    _durationTime = seconds;
    // A clip of 2 seconds that shall last 4 gets speed 0.5. Zero has no such speed and is only
    // stored.
    if (seconds != 0) animationSpeed(clipLength / seconds);
}

void AnimationInfo::animationSpeed(float speed) {
    if (!hasSpeedParameter || std::abs(speed) <= 0.0001f) return;
    _animationSpeed = speed;
    _durationTime = clipLength / speed;
    WriteSpeed();
}

void AnimationInfo::isPause(bool value) {
    _isPause = value;
    WriteSpeed();
}

void AnimationInfo::WriteSpeed() {
    if (animator) animator->SetFloat(name, _isPause ? 0 : _animationSpeed);
}

void AnimationInfo::Play(int layer, float translateTime, float offset) {
    _layer = layer;
    if (_isPause) isPause(false);  // an earlier play that was left paused doesn't hold this one
    animator->CrossFade(name, translateTime, layer, offset);
}

bool AnimationInfo::isCompletePlay(float percent, const Animator& animator) const {
    // At 0.7 of its length a state is complete only if the animator already shows another one; at
    // 1 that no longer matters. A state of almost no length has to wait for the transition to end
    // instead.
    bool farEnough = std::abs(_durationTime) > 0.001f ? percent >= 0.6f : !animator.isInTransition(_layer);
    if (percent >= 1 || !farEnough) return farEnough;
    return animator.currentState(_layer).nameHash != shortNameHash;
}

}  // namespace Module
