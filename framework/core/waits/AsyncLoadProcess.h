#pragma once

#include <algorithm>

#include "engine/object/Object.h"

namespace Module {
using namespace Engine;

// How a start-up step reports its end. The step calls Reset when it begins and SetComplete when it is done,
// at once or later; the entry object waits for IsDone before the next one.
class AsyncLoadProcess : public Object {
public:
    bool IsDone() const { return done; }
    void Reset() { done = false; }
    void SetComplete() {
        done = true;
        steps = std::min(steps + 1, most);
    }
    float Process() const { return float(steps) / most; }  // 0 to 1

private:
    static constexpr int most = 100;
    bool done = false;
    int steps = 0;
};

}  // namespace Module
