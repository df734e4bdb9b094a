#pragma once

#include "framework/kit/AgentObject.h"

namespace Module {

LAMPLIT_DEFINE_ENUM(TaskStatus, Inactive, Failure, Success, Running)

class ISimpleBehavior : public Object {
public:
    virtual Ref<ISimpleBehavior> parent() const = 0;
    virtual void parent(Ref<ISimpleBehavior> value) = 0;
    virtual ISimpleBehavior& root() = 0;
    virtual void OnStart(ISimpleBehaviorObject& owner, const Args& args) = 0;
    virtual TaskStatus OnUpdate() = 0;
    virtual void OnEnd() = 0;
    virtual void OnDrawGizmos() = 0;
};

// What an agent is about: it idles, patrols, chases. Started once, ticked each frame until it succeeds or
// fails, then ended.
class SimpleBehavior : public ISimpleBehavior {
public:
    explicit SimpleBehavior(std::vector<Pin<ISimpleBehavior>> children = {});

    Ref<ISimpleBehaviorObject> owner;
    const std::vector<Pin<ISimpleBehavior>> behaviors;

    virtual bool Equals(const ISimpleBehavior* other) const;  // of the same class
    Ref<ISimpleBehavior> parent() const override { return above; }
    void parent(Ref<ISimpleBehavior> value) override { above = std::move(value); }
    ISimpleBehavior& root() override { return above ? above->root() : *this; }
    void OnStart(ISimpleBehaviorObject& owner, const Args& args) override { this->owner = owner; }
    TaskStatus OnUpdate() override { return TaskStatus::Running; }
    void OnEnd() override {}
    void OnDrawGizmos() override {}

private:
    Ref<ISimpleBehavior> above;
};

// One child after another, in one frame as far as they get. Whoever starts it has started its first child,
// and ends what is under way.
class SimpleSteps : public SimpleBehavior {
public:
    using SimpleBehavior::SimpleBehavior;
    void OnStart(ISimpleBehaviorObject& owner, const Args& args) override;

protected:
    TaskStatus Advance(TaskStatus on);

private:
    size_t position = 0;
    Args args;
};

// As long as they succeed.
class SimpleSequence final : public SimpleSteps {
public:
    using SimpleSteps::SimpleSteps;
    TaskStatus OnUpdate() override { return Advance(TaskStatus::Success); }
};

// As long as they fail; it succeeds also when all have.
class SimpleSelector final : public SimpleSteps {
public:
    using SimpleSteps::SimpleSteps;
    TaskStatus OnUpdate() override { return Advance(TaskStatus::Failure); }
};

// All at once, until one fails.
class SimpleParallel final : public SimpleBehavior {
public:
    using SimpleBehavior::SimpleBehavior;
    TaskStatus OnUpdate() override;
};

class SimpleReturnTrue final : public SimpleBehavior {
public:
    TaskStatus OnUpdate() override { return TaskStatus::Success; }
};

class SimpleReturnFalse final : public SimpleBehavior {
public:
    TaskStatus OnUpdate() override { return TaskStatus::Failure; }
};

// A behaviour by its class's name, and what it is started with.
struct BehaviorOption {
    std::string behaviorName;
    Args behaviorArg;
};

// Runs one behaviour at a time.
class SimpleBehaviorCtrl : public AgentCtrl<ISimpleBehaviorObject> {
public:
    using AgentCtrl::AgentCtrl;

    const Pin<ISimpleBehavior>& currBehavior() const { return current; }
    void SwitchBehavior(Pin<ISimpleBehavior> behbavior, const Args& args = {});  // may be none

    bool OnUpdate() override;
    void OnAgentDead() override { current = nullptr; }
    void OnDrawGizmos() override;

private:
    Pin<ISimpleBehavior> current;
};

}  // namespace Module
