#include "framework/core/waits/RunTimeSequence.h"

namespace Module {

void RunTimeSequence::Add(Pin<IRunTime> step) {
    step->index = ++totalChild;
    queue.push_back(std::move(step));
}

void RunTimeSequence::NextAction() {
    Pin<RunTimeSequence> stays(this);
    if (count() == totalChild && !isComplete()) onStart();
    if (run) run->Complete();
    if (isComplete()) return;
    if (queue.empty()) {
        onComplete();
        complete = true;
        if (autoDestroy) Clear();
        return;
    }
    auto step = run = std::move(queue.front());
    queue.pop_front();
    step->BeginAction();
    onNextAction(step);
}

void RunTimeSequence::Clear() {
    queue.clear();
    run = nullptr;
    totalChild = 0;
    complete = false;
    onStart.Clear();
    onComplete.Clear();
    onNextAction.Clear();
}

bool RunTimeSequence::isComplete() const {
    return (queue.empty() && complete) || (listener && listener());
}

}  // namespace Module
