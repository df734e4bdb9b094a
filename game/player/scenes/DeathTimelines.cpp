#include "game/player/scenes/DeathTimelines.h"

#include "engine/render/Camera.h"
#include "framework/core/events/Announce.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/loading/Loading.h"
#include "framework/core/waits/Answered.h"
#include "framework/core/waits/Async.h"
#include "framework/ui/UILoading.h"
#include "game/flow/BattleController.h"
#include "game/player/PlayerCtrl.h"

void MonsterDeathTimeline::ShowAnswer(const Ref<SceneObject>& answer) {
    for (auto& root : {yesTextRoot, noTextRoot})
        if (root) root->SetActive(root == answer);
}

void MonsterDeathTimeline::Answer(const Ref<SceneObject>& answer) {
    if (!isAsking()) return;  // the first answer counts
    Continue();
    ShowAnswer(answer);
}

void LiuShiDieTimeline::Choose(bool kills) {
    kill = kills;
    if (auto level = BattleController::GetCtrl<PlayerCtrl>()) level->killLiuShi = kills;
}

void LiuShiDieTimeline::YesBtn() {
    if (isAsking()) Choose(true);
    MonsterDeathTimeline::YesBtn();
}

void LiuShiDieTimeline::NoBtn() {
    if (!isAsking()) return;
    Choose(false);
    MonsterDeathTimeline::NoBtn();
    playable->time(gotoTime);
}

void LiuShiDieTimeline::CheckComplete() {
    if (kill) OnComplete();
}

void YuRenDeathTimeline::AfterEnd() {
    EventCenter::Dispatch(Events::ShowWinBossUI);
}

Method LiuSonDeathTimeline::End() {
    Darken(0.25f);
    co_await Async::WaitforSecondsRealTime(0.8f, this);
    {
        LoadingScreen screen(UILoading::uiLoading, "LiuSonDeath");
        Change(changeScens);
        ShowAnswer({});
        std::function<bool()> isThere = [] { return !areScenesLoading(); };
        co_await Async::WaitUntil(isThere, this);
        Answered loaded;
        if (nextTimeline.empty())
            loaded();
        else
            AssetLoad::LoadSceneObject<TimelineController>(
                nextTimeline, BattleController::timelineRoot(),
                [self = Ref<LiuSonDeathTimeline>(this), loaded](auto& made) {
                    loaded();
                    if (self && self->isPlaying())
                        self->next = made;
                    else if (made)
                        World::Destroy(made->sceneObject());
                });
        co_await loaded.Wait(this);
        PlayLevelMusic();
        Announce(Events::TimelinePoPoForceHide);
    }
    if (!next) {
        Finish();
        co_return;
    }
    ShowEyes(false);
    Answered isOver;
    next->Play({}, {}, isOver);
    Lighten();
    co_await isOver.Wait(this);
    Finish();
}

void LiuSonDeathTimeline::ShowEyes(bool open) {
    for (auto& eye : playable->sceneObject().GetComponentsInChildren<Camera>(true)) eye->enabled(open);
}

void LiuSonDeathTimeline::Prepare() {
    YuRenDeathTimeline::Prepare();
    ShowEyes(true);
}

void LiuSonDeathTimeline::Leave() {
    YuRenDeathTimeline::Leave();
    if (next) World::Destroy(next->sceneObject());
    Change(unloadScene);
}
