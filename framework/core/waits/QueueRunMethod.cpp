#include "framework/core/waits/QueueRunMethod.h"

#include <deque>

namespace Module {

static std::deque<std::function<void()>> queue;

void QueueRunMethod::EnqueueAction(std::function<void()> action) {
    queue.push_back(std::move(action));
}

void QueueRunMethod::Update() {
    if (queue.empty()) return;
    auto next = std::move(queue.front());
    queue.pop_front();
    next();
}

void QueueRunMethod::Clear() {
    queue.clear();
}

}  // namespace Module
