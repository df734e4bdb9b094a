#pragma once

#include <array>

#include "engine/animation/Animator.h"
#include "engine/animation/Puppet.h"

namespace Engine {

// One layer of an animator at work: the state that it shows, over those that it still fades away from.
class AnimatorLayer {
public:
    // What happened while time passed, told when the pose is made.
    struct Notice {
        enum class Kind { Enter, Exit, Event } kind;
        int layer;
        int state = 0;
        AnimatorStateInfo info;
        Pin<AnimationClip> clip;  // of an event
        int event = 0;
        float weight = 0;
    };

    AnimatorLayer(int index, const AnimatorController::Layer& authored, SceneObject& root, Puppet& puppet);
    void Restart(const std::vector<float>& parameters, std::vector<Notice>& notices);

    int Find(int nameHash) const;  // -1 when there is none
    void Enter(int state, float fadeSeconds, float normalizedTime, const std::vector<float>& parameters,
               std::vector<Notice>& notices);
    void Step(float seconds, std::vector<float>& parameters, const AnimatorController& controller,
              std::vector<Notice>& notices);
    void Show(Puppet& puppet, const std::vector<float>& parameters) const;

    // Seconds that the state takes at its present speed.
    float Length(int state, const std::vector<float>& parameters) const;
    AnimatorStateInfo current(const std::vector<float>& parameters) const;
    AnimatorStateInfo next(const std::vector<float>& parameters) const;
    bool fading() const { return count > 1; }

    const AnimatorController::Layer& authored;
    float weight;
    std::vector<std::vector<Pin<StateBehaviour>>> behaviours;  // by state; this animator's own

private:
    struct Playing {
        int state = 0;
        float time = 0;             // 1 is its end
        float fade = 0, faded = 1;  // seconds; how far it came in
    };
    static constexpr int most = 4;

    AnimatorStateInfo Info(const Playing& one, const std::vector<float>& parameters) const;
    float Speed(const AnimatorController::State& state, const std::vector<float>& parameters) const;
    float ClipLength(const AnimatorController::State& state, const std::vector<float>& parameters) const;
    // visit(motion, its weight) for those that the state mixes at this moment.
    template <class Visit>
    void Mix(const AnimatorController::State& state, const std::vector<float>& parameters, Visit visit) const;
    float WeightOf(int playing) const;
    void DropBelow(int first, const std::vector<float>& parameters, std::vector<Notice>& notices);
    void Events(const Playing& one, float from, float weight, const std::vector<float>& parameters,
                std::vector<Notice>& notices) const;
    void TakeTransition(std::vector<float>& parameters, const AnimatorController& controller,
                        std::vector<Notice>& notices);

    const int index;
    std::array<Playing, most> playing;
    int count = 0;
    std::vector<std::vector<Puppet::Strings>> strings;  // by state and motion
};

}  // namespace Engine
