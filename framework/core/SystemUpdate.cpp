/*
 * Runs one update of the core services in a fixed order, with settings and screens first and the
 * level last. Each goes through Run, which times it under its name and guards it.
 */
#include "framework/core/SystemUpdate.h"

#include "engine/object/Log.h"
#include "engine/time/Profile.h"
#include "framework/core/Above.h"
#include "framework/core/Async.h"
#include "framework/core/Clock.h"
#include "framework/core/PredicateCallback.h"
#include "framework/core/QueueRunMethod.h"
#include "framework/core/TimeHelper.h"

namespace Module {

// One that fails costs the others nothing.
template <class Service>
static void Run(const char* name, const Service& service) {
    // Lives until Run returns, so the measured time spans the whole guarded call, even when the
    // service fails.
    Profile::Timer timer(name);
    Guarded(name, service);
}

void SystemUpdate::Update() {
    Run("Setting", Above::updateSetting);
    Run("UIController", Above::updateViewStack);
    Run("Async", Async::Update);
    Run("Clock", Clock::Update);
    Run("QueueRunMethod", QueueRunMethod::Update);
    Run("PredicateCallback", PredicateCallback::Update);
    Run("TimeHelper", TimeHelper::Update);
    Run("BattleController", Above::updateLevel);
}

}  // namespace Module
