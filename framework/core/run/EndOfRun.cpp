/*
 * Ends what outlives the scenes in a fixed order: first the screens, then the registered services,
 * last the shared registries of core. Services register through Add while the game runs, and Run
 * empties that list.
 */
#include "framework/core/run/EndOfRun.h"

#include <vector>

#include "engine/object/Log.h"
#include "framework/core/events/GlobleTrigger.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/loading/GameScene.h"
#include "framework/core/loading/Loading.h"
#include "framework/core/loading/SpriteLoader.h"
#include "framework/core/objects/Group.h"
#include "framework/core/objects/Match.h"
#include "framework/core/run/Above.h"
#include "framework/core/time/Clock.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/waits/Async.h"
#include "framework/core/waits/PredicateCallback.h"
#include "framework/core/waits/QueueRunMethod.h"

namespace Module {

static std::vector<std::function<void()>> ends;

void EndOfRun::Add(std::function<void()> end) {
    ends.push_back(std::move(end));
}

void EndOfRun::Run() {
    Guarded("end of the screens", Above::endUI);
    while (!ends.empty()) {
        // Taken off the list before it is called, so an end may itself call Add; what it adds runs
        // next.
        auto end = std::move(ends.back());
        ends.pop_back();
        Guarded("end of a service", end);
    }
    // Comes after the services, whose ends may still need waits, pools, assets or events. Keep new
    // registries in this list rather than ahead of the loop.
    for (auto clear :
         {Async::Clear, Clock::Clear, QueueRunMethod::Clear, PredicateCallback::Clear, GlobleTrigger::Clear,
          Match::ClearAll, Group::ChangeBattleScene, TimeHelper::Clear, Loading::Clear, ObjectPool::Clear,
          SpriteLoader::Clear, GameScene::Clear, AssetLoad::Clear, EventCenter::Clear})
        clear();
}

}  // namespace Module
