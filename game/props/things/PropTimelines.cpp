#include "game/props/things/PropTimelines.h"

#include "framework/core/loading/Loading.h"
#include "framework/core/waits/Answered.h"
#include "framework/core/waits/Async.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/ui/UILoading.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/SaveStore.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/flow/SceneCtrl.h"
#include "game/player/Player.h"
#include "game/props/things/Lantern.h"
#include "game/props/things/Mechanisms.h"

static Ref<FengYinProp> SealOf(const Ref<SceneObject>& prop) {
    return prop ? prop->GetComponent<FengYinProp>() : Ref<FengYinProp>();
}

void RemoveSealTimeline::Prepare() {
    isThrough = false;
    if (auto seal = SealOf(prop)) seal->ShowCollider(false);
    BindPlayer();
    Bind("Player", player);
    Bind("Seal", prop);
}

void RemoveSealTimeline::LoadScene() {
    if (auto seal = SealOf(prop)) Change(seal->loadScenes);
}

void RemoveSealTimeline::Flash() {
    if (areScenesLoading()) return CheckLoop();
    isThrough = true;
    auto seal = SealOf(prop);
    if (!seal) return;
    ToFlashPoint(seal->flashPointIndex);
    seal->ShowCollider(true);
}

void RemoveSealTimeline::Leave() {
    if (!isThrough) Flash();
    if (auto seal = SealOf(prop)) seal->ShowCollider(true);
}

static Ref<FuHuoDengLongProp> LanternOf(const Ref<SceneObject>& prop) {
    return prop ? prop->GetComponent<FuHuoDengLongProp>() : Ref<FuHuoDengLongProp>();
}

void DengLongTimeline::Prepare() {
    BindPlayer();
    if (auto lantern = LanternOf(prop)) Bind("DengLong", lantern->anim);
}

void DengLongTimeline::Lighting() {
    if (auto lantern = LanternOf(prop)) lantern->ChangeToOn(true);
}

void JumpDownTimeline::Prepare() {
    AnalyticsEvent::SendEvent(AnalyticsType::CompleteTeach, key, true);
    StoryTimeline::Prepare();
    FuHuoDengLongProp::HeiWuChangInteract();
    LocalFileMgr::SetInt(StoryKey::JumpDownSeen, 1);
}

// The player stays in the scene until there is ground below him.
Method JumpDownTimeline::End() {
    LoadingScreen screen(UILoading::uiLoading, "JumpDownAnim");
    co_await Async::WaitforSecondsRealTime(1, this);
    Answered isThere;
    auto scenes = BattleController::GetCtrl<SceneCtrl>();
    scenes->ChangeScene({"*Scenes_04_Night", "Scenes_05_Night"}, {}, isThere);
    co_await isThere.Wait(this);
    Finish();
}

void JumpDownTimeline::AfterEnd() {
    if (SaveStore::Read(StoryKey::PoPoStory)) return;  // he has heard it in this night
    SaveStore::Write(StoryKey::PoPoStory, "1", "");
    AboveFlow::endTeaching(TeachingName::PoPoAnim);
    if (player) player->PlayStoryTimeline(StoryKey::PoPoStory);
}
