#pragma once

#include <string>

#include "engine/animation/Animator.h"

namespace Module {
using namespace Engine;

// A state that an agent's animator can play: one for each clip, and the blends that were added by name. A
// float parameter with the state's own name, if there is one, drives its speed.
class AnimationInfo : public Object {
public:
    AnimationInfo(Animator& animator, std::string name, float length, bool isLoop);

    const std::string name;
    const bool isLoop;
    int layer() const { return _layer; }  // that it was last played on; -1 before
    bool isSameLayer(int layer) const { return _layer == -1 || _layer == layer; }

    // How long it plays at its present speed. Without a speed parameter a new value only says when it counts
    // as complete.
    float durationTime() const { return _durationTime; }
    void durationTime(float seconds);
    float animationSpeed() const { return _animationSpeed; }
    void animationSpeed(float speed);
    bool isPause() const { return _isPause; }
    void isPause(bool value);

    virtual std::string ToString() const { return name; }
    virtual void Play(int layer, float translateTime, float offset);  // both parts of its length
    // Played to its end, or left by the animator after the greater part of it.
    virtual bool isCompletePlay(float percent, const Animator& animator) const;

private:
    void WriteSpeed();

    const Ref<Animator> animator;
    const float clipLength;
    const int shortNameHash;
    const bool hasSpeedParameter;
    int _layer = -1;
    float _durationTime, _animationSpeed = 1;
    bool _isPause = false;
};

}  // namespace Module
