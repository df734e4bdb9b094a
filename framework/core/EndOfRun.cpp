/*
 * Takes the game's services down in three stages. The screens end first, then the callbacks
 * collected by Add run with the newest first, and last the core services empty their static
 * stores. A callback can therefore still use those stores while it runs.
 */
#include "framework/core/EndOfRun.h"

#include <vector>

#include "engine/object/Log.h"
#include "framework/core/Above.h"
#include "framework/core/AssetLoad.h"
#include "framework/core/Async.h"
#include "framework/core/Clock.h"
#include "framework/core/GameScene.h"
#include "framework/core/GlobleTrigger.h"
#include "framework/core/Group.h"
#include "framework/core/Loading.h"
#include "framework/core/Match.h"
#include "framework/core/PredicateCallback.h"
#include "framework/core/QueueRunMethod.h"
#include "framework/core/SpriteLoader.h"
#include "framework/core/TimeHelper.h"

namespace Module {

static std::vector<std::function<void()>> ends;

void EndOfRun::Add(std::function<void()> end) {
    ends.push_back(std::move(end));
}

void EndOfRun::Run() {
    Guarded("end of the screens", Above::endUI);
    // Each callback leaves the list before it runs, so it may add another, which then runs next.
    // With A and B added in that order, B runs before A.
    while (!ends.empty()) {
        auto end = std::move(ends.back());
        ends.pop_back();
        Guarded("end of a service", end);
    }
    // EventCenter comes last, so event handlers stay registered while the other stores are
    // cleared.
    for (auto clear :
         {Async::Clear, Clock::Clear, QueueRunMethod::Clear, PredicateCallback::Clear, GlobleTrigger::Clear,
          Match::ClearAll, Group::ChangeBattleScene, TimeHelper::Clear, Loading::Clear, ObjectPool::Clear,
          SpriteLoader::Clear, GameScene::Clear, AssetLoad::Clear, EventCenter::Clear})
        clear();
}

}  // namespace Module
