#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "engine/animation/Timeline.h"
#include "engine/object/Callback.h"
#include "framework/kit/AgentObject.h"
#include "framework/kit/AnimationLayer.h"

namespace Module {

class StateMachinePlay;

// One step of a skill.
class ISkillAction : public Object {
public:
    virtual bool isEnd() const = 0;
    virtual float percent() const = 0;
    virtual void OnStart() {}
    virtual void OnEnd(bool complete) {}  // false: broken
    virtual void OnPause() {}
    virtual void OnContinue() {}
    virtual void Dispose() {}
    virtual void OnUpdate() {}
};

namespace SkillAction {

// Calls back when an action has come so far: one call a frame, in the order in which they were set.
class TimedAction : public ISkillAction {
public:
    void SetTimeCallback(float threshold, std::function<void(float)> callback) {
        callbacks.emplace_back(threshold, std::move(callback));
    }

protected:
    void CheckCallbacks(float measure);
    std::vector<std::pair<float, std::function<void(float)>>> callbacks;
};

// Lasts so many seconds of the agent's time.
class TimeAction : public TimedAction {
public:
    TimeAction(float time, Ref<ISkillObject> owner) : targetTime(time), owner(std::move(owner)) {}

    float targetTime;
    const Ref<ISkillObject> owner;
    float remainTime() const { return targetTime - currentTime; }

    bool isEnd() const override { return targetTime <= currentTime; }
    float percent() const override { return targetTime > 0 ? currentTime / targetTime : 0; }
    void OnStart() override;
    void OnUpdate() override;
    void OnEnd(bool complete) override;
    void OnPause() override { active = false; }
    void OnContinue() override { active = true; }
    void Dispose() override;

private:
    float currentTime = 0;
    bool active = false;
};

// Plays an animation of the agent. One that cannot be played is over at once.
class AnimationAction : public TimedAction {
public:
    AnimationAction(std::string name, int layer, Ref<ISkillObject> owner,
                    AnimationFlag flag = AnimationFlag::None)
        : name(std::move(name)), layer(layer), owner(std::move(owner)), flag(flag) {}

    const std::string name;
    const int layer;
    const Ref<ISkillObject> owner;
    AnimationFlag flag;
    float speed = 1;  // set before it starts
    Pin<AnimationPlay> play;

    bool isEnd() const override { return !play || play->isComplete(); }
    float percent() const override { return play ? play->percent() : 1; }
    void OnStart() override;
    void OnUpdate() override { CheckCallbacks(percent()); }
    void OnEnd(bool complete) override;
};

// Lasts until something holds. How far it is, is told in seconds.
class PredicateAction : public TimedAction {
public:
    PredicateAction(Ref<ISkillObject> owner, std::function<bool()> predicate)
        : owner(std::move(owner)), predicate(std::move(predicate)) {}

    const Ref<ISkillObject> owner;
    std::function<bool()> predicate;

    bool isEnd() const override { return !predicate || predicate(); }
    float percent() const override { return elapsed; }
    void OnStart() override;
    void OnUpdate() override;
    void OnEnd(bool complete) override;
    void OnPause() override { paused = true; }
    void OnContinue() override { paused = false; }
    void Dispose() override;

private:
    bool started = false, paused = false;
    float elapsed = 0;
};

LAMPLIT_DEFINE_ENUM(MutiType, And, Or)

// Several at once: until all of them are over, or one of them.
class MutiAction : public ISkillAction {
public:
    MutiAction(MutiType type, std::vector<Pin<ISkillAction>> actions)
        : type(type), SkillActions(std::move(actions)) {}

    const MutiType type;
    const std::vector<Pin<ISkillAction>> SkillActions;

    bool isEnd() const override;
    float percent() const override;  // the sum of theirs
    void OnStart() override;
    void OnUpdate() override;
    void OnEnd(bool complete) override;
    void OnPause() override;
    void OnContinue() override;
    void Dispose() override;
};

// Over at once.
class EmptyAction : public ISkillAction {
public:
    bool isEnd() const override { return true; }
    float percent() const override { return 1; }
};

// Plays a cell of the agent's state machine.
class StationAction : public TimedAction {
public:
    StationAction(std::string name, int layer, Ref<ISkillObject> owner)
        : name(std::move(name)), layer(layer), owner(std::move(owner)) {}

    const std::string name;
    const int layer;
    const Ref<ISkillObject> owner;
    Pin<StateMachinePlay> play;
    Event<const std::string&, const AnimationEvent&, int> onEvent;  // of this name

    bool isEnd() const override;
    float percent() const override;  // in seconds
    void OnStart() override;
    void OnUpdate() override { CheckCallbacks(percent()); }
    void OnEnd(bool complete) override;
    void Dispose() override { play = nullptr; }
};

// Plays a timeline on the agent, in the agent's time.
class TimelineAction : public TimedAction {
public:
    TimelineAction(Pin<Timeline> asset, Ref<ITimelineSkillObject> owner)
        : asset(std::move(asset)), owner(std::move(owner)) {}

    const Pin<Timeline> asset;
    const Ref<ITimelineSkillObject> owner;

    void Break();
    void SetValue(const std::string& key, Ref<Object> value);  // the first track of this name

    bool isEnd() const override;
    float percent() const override { return _percent; }
    void OnStart() override;
    void OnUpdate() override;
    void OnEnd(bool complete) override;
    void OnPause() override;
    void OnContinue() override;
    void Dispose() override;

private:
    float _percent = 0;
};

}  // namespace SkillAction
}  // namespace Module
