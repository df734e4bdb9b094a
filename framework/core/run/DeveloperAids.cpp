/*
 * Registers developer actions under the names by which scripted runs call them, and carries them
 * out. They toggle the console panels, clear preferences, add a scene, or look for leaks by
 * comparing counts of living things between two calls.
 */
#include "framework/core/run/DeveloperAids.h"

#include <map>
#include <stdexcept>

#include "engine/loop/State.h"
#include "engine/object/World.h"
#include "framework/core/events/EventCenter.h"
#include "framework/core/loading/GameScene.h"
#include "framework/core/loading/ObjectPool.h"
#include "framework/core/run/Above.h"
#include "framework/core/time/Clock.h"
#include "framework/core/waits/Async.h"

namespace Module {

Pin<AsyncLoadProcess> GMHelper::Init(Pin<AsyncLoadProcess> process) {
    State::AddAction("ShowDetail", [](auto&) { ShowDetail(); });
    State::AddAction("ClearCache", [](auto&) { ClearCache(); });
    State::AddAction("AddScene", [](auto& name) { GameScene::LoadAdditive(name); });
    State::AddAction("CheckAlive", [](auto&) { CheckAlive(); });
    // Handed back unchanged, so Init can stand as a step in a chain of loading.
    return process;
}

void GMHelper::ShowDetail() {
    auto view = World::Find("Console/View");
    // Each panel flips by its own state; a scene without the view or a panel is passed over.
    for (auto name : {"RuntimeHierarchy", "RuntimeInspector"})
        if (auto* panel = view ? view->transform().Find(name) : nullptr)
            panel->sceneObject().SetActive(!panel->sceneObject().activeSelf());
}

void GMHelper::ClearCache() {
    Above::clearPreferences();
}

void GMHelper::CheckAlive() {
    // Kept between calls. The first call finds nothing to compare with and only records.
    static std::map<std::string, int> before;
    std::map<std::string, int> now{{"objects", World::liveObjects()},
                                   {"pools", ObjectPool::pools()},
                                   {"listeners", int(EventCenter::listeners())},
                                   {"waits", Async::waiting()},
                                   {"clocks", Clock::running()}};
    std::string more;
    for (auto& [what, count] : now)
        if (before.contains(what) && count > before[what])
            more += " " + std::to_string(count - before[what]) + " " + what;
    // Replaced before the raise, so the next call compares with this one and doesn't report the
    // same growth again. 100 objects, then 103, gives " 3 objects".
    before = std::move(now);
    if (!more.empty()) throw std::runtime_error("more is alive than the last time:" + more);
}

}  // namespace Module
