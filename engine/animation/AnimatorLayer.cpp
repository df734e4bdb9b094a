#include "engine/animation/AnimatorLayer.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Scalar.h"

namespace Engine {

AnimatorLayer::AnimatorLayer(int index, const AnimatorController::Layer& authored, SceneObject& root,
                             Puppet& puppet)
    : authored(authored), weight(authored.weight), index(index) {
    for (auto& state : authored.states) {
        auto& bound = strings.emplace_back();
        for (auto& motion : state.motions) bound.push_back(puppet.Bind(root, *motion.clip, authored.mask));
        auto& own = behaviours.emplace_back();
        for (auto& behaviour : state.behaviours) {
            const ClassInfo* info = Classes::Of(*behaviour);
            Pin<Object> copy = info->create();
            info->Copy(*behaviour, *copy, {});
            own.push_back(copy.As<StateBehaviour>());
        }
    }
}

void AnimatorLayer::Restart(const std::vector<float>& parameters, std::vector<Notice>& notices) {
    count = 0;
    if (!authored.states.empty()) Enter(authored.defaultState, 0, 0, parameters, notices);
}

int AnimatorLayer::Find(int nameHash) const {
    for (size_t i = 0; i < authored.states.size(); i++)
        if (authored.states[i].nameHash == nameHash) return int(i);
    return -1;
}

template <class Visit>
void AnimatorLayer::Mix(const AnimatorController::State& state, const std::vector<float>& parameters,
                        Visit visit) const {
    const auto& motions = state.motions;
    if (motions.empty()) return;
    if (state.blendX < 0 || motions.size() == 1) return visit(0, 1.0f);
    float x = parameters[size_t(state.blendX)];
    if (state.blendY < 0) {
        size_t after = 0;
        while (after < motions.size() && motions[after].at.x <= x) after++;
        if (after == 0 || after == motions.size()) return visit(after ? after - 1 : 0, 1.0f);
        float from = motions[after - 1].at.x, t = (x - from) / (motions[after].at.x - from);
        if (t < 1) visit(after - 1, 1 - t);
        if (t > 0) visit(after, t);
        return;
    }
    // On a plane each clip counts fully at its own place and fades towards the place of every other.
    Vector2 point{x, parameters[size_t(state.blendY)]};
    auto influence = [&](size_t i) {
        float least = 1;
        for (size_t j = 0; j < motions.size(); j++) {
            Vector2 way = motions[j].at - motions[i].at, here = point - motions[i].at;
            float squared = way.x * way.x + way.y * way.y;
            if (j != i && squared > 0)
                least = std::min(least, 1 - (here.x * way.x + here.y * way.y) / squared);
        }
        return std::max(least, 0.0f);
    };
    float sum = 0;
    for (size_t i = 0; i < motions.size(); i++) sum += influence(i);
    if (sum <= 0) return visit(0, 1.0f);
    for (size_t i = 0; i < motions.size(); i++)
        if (float part = influence(i) / sum; part > 0) visit(i, part);
}

float AnimatorLayer::Speed(const AnimatorController::State& state,
                           const std::vector<float>& parameters) const {
    return state.speed * (state.speedBy < 0 ? 1 : parameters[size_t(state.speedBy)]);
}

float AnimatorLayer::ClipLength(const AnimatorController::State& state,
                                const std::vector<float>& parameters) const {
    float length = 0;
    Mix(state, parameters,
        [&](size_t motion, float part) { length += state.motions[motion].clip->length * part; });
    return length;
}

float AnimatorLayer::Length(int state, const std::vector<float>& parameters) const {
    const auto& one = authored.states[size_t(state)];
    float speed = std::abs(Speed(one, parameters));
    return ClipLength(one, parameters) / (speed > 0.0001f ? speed : 1);
}

AnimatorStateInfo AnimatorLayer::Info(const Playing& one, const std::vector<float>& parameters) const {
    const auto& state = authored.states[size_t(one.state)];
    return {state.nameHash, state.tagHash, one.time, Length(one.state, parameters),
            !state.motions.empty() && state.motions[0].clip->loop};
}

AnimatorStateInfo AnimatorLayer::current(const std::vector<float>& parameters) const {
    return count ? Info(playing[size_t(std::max(count - 2, 0))], parameters) : AnimatorStateInfo{};
}

AnimatorStateInfo AnimatorLayer::next(const std::vector<float>& parameters) const {
    return fading() ? Info(playing[size_t(count - 1)], parameters) : AnimatorStateInfo{};
}

void AnimatorLayer::DropBelow(int first, const std::vector<float>& parameters, std::vector<Notice>& notices) {
    for (int i = 0; i < first; i++) {
        const Playing& one = playing[size_t(i)];
        notices.push_back({Notice::Kind::Exit, index, one.state, Info(one, parameters), {}, 0, 0});
    }
    std::copy(playing.begin() + first, playing.begin() + count, playing.begin());
    count -= first;
}

void AnimatorLayer::Enter(int state, float fadeSeconds, float normalizedTime,
                          const std::vector<float>& parameters, std::vector<Notice>& notices) {
    bool fades = fadeSeconds > 0 && count > 0;
    if (!fades)
        DropBelow(count, parameters, notices);
    else if (count == most)
        DropBelow(1, parameters, notices);
    Playing& one = playing[size_t(count++)];
    one = {state, normalizedTime, fades ? fadeSeconds : 0, fades ? 0.0f : 1.0f};
    notices.push_back({Notice::Kind::Enter, index, state, Info(one, parameters), {}, 0, 0});
}

float AnimatorLayer::WeightOf(int which) const {
    float part = which == 0 ? 1 : playing[size_t(which)].faded;
    for (int above = which + 1; above < count; above++) part *= 1 - playing[size_t(above)].faded;
    return part;
}

void AnimatorLayer::Events(const Playing& one, float from, float weight, const std::vector<float>& parameters,
                           std::vector<Notice>& notices) const {
    const auto& state = authored.states[size_t(one.state)];
    if (one.time <= from || weight <= 0) return;
    Mix(state, parameters, [&](size_t motion, float part) {
        const AnimationClip& clip = *state.motions[motion].clip;
        if (clip.events.empty()) return;
        float length = std::max(clip.length, 0.0001f), begin = from * length, end = one.time * length;
        int firstRound = clip.loop ? std::max(int(from) - 1, 0) : 0,
            lastRound = clip.loop ? int(one.time) : 0;
        for (int round = firstRound; round <= lastRound; round++)
            for (size_t i = 0; i < clip.events.size(); i++)
                if (float at = clip.events[i].time + float(round) * length; at >= begin && at < end)
                    notices.push_back({Notice::Kind::Event,
                                       index,
                                       one.state,
                                       {},
                                       state.motions[motion].clip,
                                       int(i),
                                       weight * part});
    });
}

void AnimatorLayer::TakeTransition(std::vector<float>& parameters, const AnimatorController& controller,
                                   std::vector<Notice>& notices) {
    if (fading() || !count) return;
    const Playing& now = playing[0];
    auto isTrigger = [&](const AnimatorController::Condition& condition) {
        return controller.parameters[size_t(condition.parameter)].kind ==
               AnimatorController::Parameter::Kind::Trigger;
    };
    auto take = [&](const AnimatorController::Transition& transition, bool fromAny) {
        if (transition.at >= 0 && now.time < transition.at) return false;
        bool triggered = false;
        for (auto& condition : transition.when) {
            float value = parameters[size_t(condition.parameter)];
            bool above = condition.test == AnimatorController::Condition::Test::Above;
            if (above ? value <= condition.value : value >= condition.value) return false;
            triggered |= isTrigger(condition);
        }
        if (fromAny && transition.to == now.state && !triggered) return false;  // it is there already
        for (auto& condition : transition.when)
            if (isTrigger(condition)) parameters[size_t(condition.parameter)] = 0;
        Enter(transition.to, transition.fade, 0, parameters, notices);
        return true;
    };
    for (auto& transition : authored.any)
        if (take(transition, true)) return;
    for (auto& transition : authored.states[size_t(now.state)].next)
        if (take(transition, false)) return;
}

void AnimatorLayer::Step(float seconds, std::vector<float>& parameters, const AnimatorController& controller,
                         std::vector<Notice>& notices) {
    int shown = 0;  // what lies below a state that has come in fully is seen no more
    for (int i = 0; i < count; i++) {
        Playing& one = playing[size_t(i)];
        const auto& state = authored.states[size_t(one.state)];
        if (one.faded < 1) one.faded = std::min(one.faded + seconds / one.fade, 1.0f);
        if (i > 0 && one.faded >= 1) shown = i;
        float length = ClipLength(state, parameters), from = one.time;
        one.time += seconds * Speed(state, parameters) / (length > 0 ? length : 1);
        Events(one, from, WeightOf(i) * weight, parameters, notices);
    }
    if (shown) DropBelow(shown, parameters, notices);
    TakeTransition(parameters, controller, notices);
}

void AnimatorLayer::Show(Puppet& puppet, const std::vector<float>& parameters) const {
    if (weight <= 0) return;
    for (int i = 0; i < count; i++) {
        const Playing& one = playing[size_t(i)];
        const auto& state = authored.states[size_t(one.state)];
        float share = WeightOf(i);
        if (share <= 0) continue;
        Mix(state, parameters, [&](size_t motion, float part) {
            const AnimationClip& clip = *state.motions[motion].clip;
            float round = clip.loop ? one.time - std::floor(one.time) : Clamp01(one.time);
            puppet.Add(clip, strings[size_t(one.state)][motion], round * clip.length, share * part,
                       authored.additive);
        });
    }
    puppet.Merge(weight, authored.additive);
}

}  // namespace Engine
