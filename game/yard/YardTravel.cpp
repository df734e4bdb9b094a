/*
 * Loads two scenes in turn from one coroutine and compares what is alive before and after. Depart
 * begins it unless it is under way already, and each change waits for its load's callback, then
 * for the end of the frame. Both the shown result and the "travel" state come from the two counts.
 */
#include "game/yard/YardTravel.h"

#include "engine/asset/Template.h"
#include "engine/loop/State.h"
#include "engine/object/World.h"
#include "engine/ui/Text.h"
#include "framework/core/AssetLoad.h"
#include "framework/core/Async.h"
#include "framework/core/EventCenter.h"
#include "framework/core/GameScene.h"
#include "framework/core/TimeHelper.h"

namespace Yard {

using namespace Module;

void YardTravel::OnStart() {
    // The differences hold once away is false again: on a first journey, before is filled while
    // after is still zeros, so 500 objects read as -500 until the end.
    State::Add("travel", [self = Ref<YardTravel>(this)] {
        if (!self) return Json();
        return Json{{"away", self->away},
                    {"changes", self->changes},
                    {"objects", self->after.objects - self->before.objects},
                    {"handles", self->after.handles - self->before.handles},
                    {"listeners", self->after.listeners - self->before.listeners},
                    {"waits", self->after.waits - self->before.waits}};
    });
}

void YardTravel::OnDestroyed() {
    Async::StopAsync(this);
}

YardTravel::Counts YardTravel::Count() {
    Assets::ReleaseUnused();
    return {World::liveObjects(), Assets::loaded(), int(EventCenter::listeners()), Async::waiting()};
}

void YardTravel::Depart() {
    if (!std::exchange(away, true)) Travel();
}

Method YardTravel::Travel() {
    TimeHelper::ResetTimeScale();
    auto sheet = Assets::Get<Template>("UI/YardCurtain.prefab");
    if (sheet) curtain = sheet->Instantiate(&sceneObject());
    auto* count = curtain ? curtain->transform().Find("Count") : nullptr;
    Ref<Text> told = count ? count->sceneObject().GetComponent<Text>() : nullptr;
    const std::function<bool()> isThere = [this] { return arrived; };

    // One way there and back comes first: only a fresh yard can be compared with a fresh yard.
    for (changes = -2; changes < journey;) {
        // Cleared before the load, or the wait would pass at once on the answer to the last one.
        arrived = false;
        // Even numbers load LookLane and odd ones Yard, from -2 on. So the counts at 0 and at 20
        // are both taken in Yard, after 2 and 22 loads.
        GameScene::Load(changes % 2 ? "Yard" : "LookLane", [self = Ref<YardTravel>(this)] {
            if (self) self->arrived = true;
        });
        co_await Async::WaitUntil(isThere, this);
        co_await Async::WaitForEndOfFrame(this);
        if (++changes == 0) before = Count();
        if (told) told->text = std::to_string(std::max(changes, 0)) + " / " + std::to_string(journey);
    }
    after = Count();
    const char* result = after == before ? "Clean" : "Litter";
    if (auto* text = curtain ? curtain->transform().Find(result) : nullptr)
        text->sceneObject().SetActive(true);
    co_await Async::WaitforSeconds(1.6f, this);
    if (curtain) World::Destroy(*curtain);
    away = false;
}

}  // namespace Yard
