/*
 * Registers two named actions with State: one flips the two runtime panels, the other clears the
 * preferences.
 */
#include "framework/core/DeveloperAids.h"

#include "engine/loop/State.h"
#include "engine/object/World.h"
#include "framework/core/Above.h"

namespace Module {

Pin<AsyncLoadProcess> GMHelper::Init(Pin<AsyncLoadProcess> process) {
    State::AddAction("ShowDetail", [](auto&) { ShowDetail(); });
    State::AddAction("ClearCache", [](auto&) { ClearCache(); });
    return process;
}

void GMHelper::ShowDetail() {
    auto view = World::Find("Console/View");
    // Each panel is flipped by its own state, so two that differ go on differing; a missing view
    // or panel is skipped.
    for (auto name : {"RuntimeHierarchy", "RuntimeInspector"})
        if (auto* panel = view ? view->transform().Find(name) : nullptr)
            panel->sceneObject().SetActive(!panel->sceneObject().activeSelf());
}

void GMHelper::ClearCache() {
    Above::clearPreferences();
}

}  // namespace Module
