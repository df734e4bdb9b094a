#pragma once

#include <functional>

namespace Module {

// Something that takes its time and can be waited on: a sequence, a clock, an effect, an animation.
class IProcess {
public:
    virtual ~IProcess() = default;
    virtual bool isComplete() const = 0;
    // From outside: it also counts as complete once this holds.
    virtual void SetListener(std::function<bool()> listener) = 0;
};

}  // namespace Module
