#pragma once

#include <deque>

#include "engine/object/Callback.h"
#include "framework/core/waits/IProcess.h"

namespace Module {
using namespace Engine;

// One step of a sequence.
class IRunTime : public Object {
public:
    virtual bool isComplete() const = 0;
    virtual void BeginAction() = 0;
    virtual void Complete() = 0;

    int index = 0;  // in its sequence, from 1
};

// A step that runs one call.
class RunTimeAction : public IRunTime {
public:
    explicit RunTimeAction(Callback<> action) : action(std::move(action)) {}
    bool isComplete() const override { return complete; }
    void BeginAction() override { action(); }
    void Complete() override { complete = true; }

private:
    Callback<> action;
    bool complete = false;
};

// Steps one after another, each of which calls NextAction itself once its work is done, however long that
// takes. The owner keeps it, calls it once to begin, and can fill it anew after its end.
//     steps = New<RunTimeSequence>();
//     steps->Add(New<RunTimeAction>([this] { Fade([this] { steps->NextAction(); }); }));
class RunTimeSequence : public Object, public IProcess {
public:
    RunTimeSequence() : number(++made) {}

    void Add(Pin<IRunTime> step);
    void NextAction();
    void OnStart(Callback<> callback) { onStart.Add(std::move(callback)); }
    void OnComplete(Callback<> callback) { onComplete.Add(std::move(callback)); }
    void OnNextAction(Callback<const Pin<IRunTime>&> callback) { onNextAction.Add(std::move(callback)); }
    void Clear();

    bool isComplete() const override;
    void SetListener(std::function<bool()> listen) override { listener = std::move(listen); }
    std::function<bool()> listener;
    bool autoDestroy = true;  // empty again right after the end

    int count() const { return int(queue.size()); }  // steps not yet begun
    int ID() const { return number; }

private:
    static inline int made = 0;
    const int number;
    std::deque<Pin<IRunTime>> queue;
    Pin<IRunTime> run;
    int totalChild = 0;
    bool complete = false;
    Event<> onStart, onComplete;
    Event<const Pin<IRunTime>&> onNextAction;
};

}  // namespace Module
