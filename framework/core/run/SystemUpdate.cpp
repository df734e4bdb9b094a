/*
 * Steps the services of a frame one after another, each under its own name in a profile timer and
 * a guard. Settings and views come first, then the waits and clocks, and the level last, so the
 * level sees what the others did in the same frame.
 */
#include "framework/core/run/SystemUpdate.h"

#include "engine/object/Log.h"
#include "engine/time/Profile.h"
#include "framework/core/run/Above.h"
#include "framework/core/time/Clock.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/waits/Async.h"
#include "framework/core/waits/PredicateCallback.h"
#include "framework/core/waits/QueueRunMethod.h"

namespace Module {

// One that fails costs the others nothing.
template <class Service>
static void Run(const char* name, const Service& service) {
    // A named local, so it lives until the guarded call has returned.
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
