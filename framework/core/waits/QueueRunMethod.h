#pragma once

#include <functional>

namespace Module {

// Calls that may wait: one runs in each frame, the oldest first.
class QueueRunMethod {
public:
    static void EnqueueAction(std::function<void()> action);
    static void Update();  // by SystemUpdate
    static void Clear();
};

}  // namespace Module
