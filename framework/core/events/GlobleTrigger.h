#pragma once

#include <functional>

#include "framework/core/values/Identity.h"
#include "framework/core/values/Value.h"

namespace Module {

// Messages left for somebody who comes later: each is delivered once, and the first one under a key stays.
class GlobleTrigger {
public:
    static void AddTrigger(const Identity& key, Args value);
    static void Trigger(const Identity& key, const std::function<void(const Args&)>& callback);
    static void Clear();
};

}  // namespace Module
