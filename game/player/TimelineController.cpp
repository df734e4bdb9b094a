#include "game/player/TimelineController.h"

#include "framework/core/EventKeys.h"
#include "framework/ui/UIController.h"
#include "game/data/AnalyticsEvent.h"
#include "game/player/Player.h"

void TimelineController::OnCreated() {
    if (!playable) playable = sceneObject().GetComponent<Director>();
}

void TimelineController::OnStart() {
    if (startHide && !isPlaying()) playable->sceneObject().SetActive(false);
}

void TimelineController::Play(const Ref<Player>&, const Ref<IMonster>&, std::function<void()> callBack,
                              const Ref<SceneObject>&) {
    UIController::canPhysiceback(false);
    if (!key.empty()) AnalyticsEvent::SendEvent(AnalyticsType::PlayAnimation, key, true);
    onFinishEvent = callBack ? std::move(callBack) : [] {};
}

void TimelineController::Start() {
    playable->sceneObject().SetActive(true);
    playable->Stop();
    playable->speed = 1;
    playable->Play();
}

void TimelineController::OnComplete() {
    if (!isPlaying()) return;
    auto finish = std::exchange(onFinishEvent, nullptr);
    UIController::canPhysiceback(true);
    if (playable) playable->sceneObject().SetActive(false);  // before it may be played again
    finish();
}

// A timeline without a marker at its end is over all the same.
void TimelineController::OnFrame() {
    if (isPlaying() && !playable->isPlaying()) OnComplete();
}

// Hidden or destroyed in the middle.
void TimelineController::OnDisabled() {
    OnComplete();
}

void TimelineController::Bind(const char* track, const Ref<Object>& target) {
    int number = playable->FindTrack(track);
    if (number >= 0 && target) playable->Bind(number, target);
}

void AssExcuteTimeline::Play(const Ref<Player>& player, const Ref<IMonster>& enemy,
                             std::function<void()> callBack, const Ref<SceneObject>& prop) {
    TimelineController::Play(player, enemy, std::move(callBack), prop);
    if (player) {
        auto& body = *player->timelineModel;
        Bind("PlayerAnim", body._anim);
        Bind("PlayerHand", body.handAnim);
        if (useFu && modelType != ModelType::Left && body.weaponModel) body.weaponModel->SetActive(true);
        if (useFu && modelType != ModelType::Right && body.leftWeaponModel)
            body.leftWeaponModel->SetActive(true);
    }
    if (enemy) Bind("MonsterAnim", Ref<Animator>(enemy->animator()));
    Start();
    if (!killPlayerDialog.empty()) EventCenter::Dispatch(Events::PlayDialog, killPlayerDialog);
}
