#include "framework/core/DeveloperAids.h"

#include "engine/loop/State.h"
#include "framework/core/Above.h"

namespace Module {

Pin<AsyncLoadProcess> GMHelper::Init(Pin<AsyncLoadProcess> process) {
    State::AddAction("ClearCache", [](auto&) { ClearCache(); });
    return process;
}

void GMHelper::ClearCache() {
    Above::clearPreferences();
}

}  // namespace Module
