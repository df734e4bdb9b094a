#include "game/autoplay/Traces.h"

#include <cstdio>
#include <stdexcept>

#include "engine/loop/State.h"
#include "engine/object/World.h"
#include "engine/time/Routines.h"
#include "engine/time/Tween.h"
#include "framework/core/events/EventCenter.h"
#include "framework/core/time/Clock.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/waits/Async.h"
#include "framework/data/SaveFileStore.h"
#include "framework/kit/AudioManager.h"
#include "framework/kit/RenderFeatures.h"
#include "framework/ui/UICommpont.h"
#include "framework/ui/UIController.h"
#include "framework/ui/UIViewBase.h"
#include "game/flow/BattleController.h"
#include "game/player/SpecialBuffCtrl.h"
#include "game/props/map/MapAreaMark.h"

// Screens show what the player has, which levels may change; what is switched off or lies in a pool begins
// anew.
static void LookAt(const SceneObject& object, std::map<std::string, std::string>& found) {
    if (object.GetComponent<UIViewBase>() || object.name == "PoolRoot") return;
    std::string path = object.Path();
    found[path] = object.activeSelf() ? "active" : "inactive";
    if (!object.activeSelf()) return;
    for (auto& component : object.components())
        if (auto* known = Classes::Of(*component)) {
            Json fields = known->Show(*component);
            for (auto& [field, value] : fields.items())
                found[path + " " + known->name + "." + field] = value.dump();
        }
    for (auto& child : object.children()) LookAt(*child, found);
}

Traces::Look Traces::Now() {
    Look found;
    for (auto& scene : World::scenes())
        if (World::isKept(*scene))
            for (auto& root : scene->roots()) LookAt(*root, found);
    auto add = [&](const char* name, double value) { found[name] = Json(value).dump(); };
    add("listeners", double(EventCenter::listeners()));
    add("waits", Async::waiting() + Routines::waiting());
    add("clocks", Clock::running());
    add("tweens", Tweens::count());
    add("time scale", TimeHelper::timeScale());
    add("back key", UIController::canPhysiceback());
    add("frozen touches", UICommpont::isFreezed());
    add("blessings", double(SpecialBuffCtrl::buffDatas.size()));
    add("areas of the map", double(MapAreaMark::playerStayAreaCreatorIdList.size()));
    for (int look = 0; RenderData::current && look < 3; look++)
        found["look " + std::to_string(look)] = RenderData::current->IsActive(look) ? "on" : "off";
    return found;
}

std::vector<std::string> Traces::Differences(const Look& before, const Look& now) {
    std::vector<std::string> all;
    for (auto& [name, was] : before) {
        auto found = now.find(name);
        std::string is = found == now.end() ? "gone" : found->second;
        if (is != was) all.push_back(name + " was " + was + ", is " + is);
    }
    for (auto& [name, is] : now)
        if (is == "active" && !before.contains(name)) all.push_back(name + " has come");
    return all;
}

void Traces::AddStep() {
    State::AddStep("traces", [before = std::make_shared<Look>()](auto&) {
        if (BattleController::ctrlProcedure()) throw std::runtime_error("only the menu can tell");
        constexpr int first = 3, patience = 150;  // frames in which the last things may end
        return [before, frames = 0]() mutable {
            // A disk is slower than frames that nobody sees, and a save waits for it.
            if (!SaveFileStore::isSaved()) SaveFileStore::FinishFlush();
            if (frames++ < first) return false;
            if (before->empty()) *before = Now();
            auto all = Differences(*before, Now());
            if (all.empty() || frames < patience) return all.empty();
            for (auto& one : all) std::printf("left behind: %s\n", one.c_str());
            std::fflush(stdout);
            throw std::runtime_error("a level has left something behind");
        };
    });
}
