#pragma once

#include <functional>
#include <vector>

#include "engine/object/Object.h"

namespace Module {
using namespace Engine;

// One side of what an agent does: moving, skills, buffs. The agent keeps its controllers in AgentCtrls and
// updates them each frame.
class IAgentCtrl : public Object {
public:
    virtual bool isPause() const = 0;
    virtual bool OnUpdate() = 0;  // false ends the agent's update for this frame
    virtual void Pause() = 0;
    virtual void Continue() = 0;
    virtual void OnAgentDead() {}
    virtual void OnDestroy() {}     // the agent lets go of it
    virtual void EditorInit() {}    // sets up what it needs on the agent's object
    virtual void OnDrawGizmos() {}  // what developers may want to see
};

// Base of those that work for an agent which keeps the promises of Owner. They never keep each other:
// siblings are asked for when they are needed.
template <class Owner>
class AgentCtrl : public IAgentCtrl {
public:
    explicit AgentCtrl(Ref<Owner> owner) : owner(std::move(owner)) {}
    const Ref<Owner> owner;

    template <class T>
    Ref<T> GetAgentCtrl() const {
        return owner->template GetAgentCtrl<T>();
    }
    bool isPause() const override { return paused; }
    void Pause() override { paused = true; }
    void Continue() override { paused = false; }

protected:
    bool paused = false;
};

// The controllers of an agent, in the order of their update:
//     ctrls.Add<AnimatorCtrl>(*this);  ctrls.Add<NavMoveCtrl>(*this);  …
// The agent clears them in its own OnDestroyed, as they may keep calls back to it.
class AgentCtrls {
public:
    template <class T, class... Parameters>
    T& Add(Parameters&&... parameters) {
        auto added = New<T>(std::forward<Parameters>(parameters)...);
        list.push_back(added);
        return *added;
    }
    // The first that is a T; absent when there is none.
    template <class T>
    Ref<T> Get() const {
        for (auto& ctrl : list)
            if (auto* found = dynamic_cast<T*>(ctrl.Get())) return Ref<T>(found);
        return {};
    }
    bool OnUpdate();  // false when one of them ended it; those behind it wait for the next frame
    void OnAgentDead();
    void OnDrawGizmos();
    void Clear();

private:
    std::vector<Pin<IAgentCtrl>> list;
};

// Calls back once, as soon as its listener says so.
template <class T>
struct AgentArgs {
    T value{};
    std::function<bool()> listener;
    std::function<void()> callback;

    void OnUpdate() {
        if (!listener || !listener()) return;
        listener = nullptr;
        if (auto call = std::exchange(callback, nullptr)) call();
    }
};

}  // namespace Module
