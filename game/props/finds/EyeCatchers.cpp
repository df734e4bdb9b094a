#include "game/props/finds/EyeCatchers.h"

#include "framework/core/time/TimeHelper.h"
#include "framework/core/waits/Async.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"
#include "game/props/things/SimpleProps.h"

void BilingBiling::OnStart() {
    parts = sceneObject().GetComponentsInChildren<MeshRenderer>();
    bilingObject = sceneObject().GetComponentInParent<IBilingObject>();
    if (!parts.empty()) parts.front()->onVisible.Add({this, &BilingBiling::OnVisible});
}

void BilingBiling::Glint(float strength) {
    for (auto& part : parts)
        if (part) part->Value(field, strength);
}

void BilingBiling::OnFrame() {
    if (!bilingObject || !inCamera) return;
    bool isStory = Player::player && Player::player->ContainStation(PlayerStation::Story);
    if (!bilingObject->showBiling() || isStory) return Glint(0);
    _curTime += TimeHelper::deltaTime();
    if (_curTime > biliTime + intervalTime)
        _curTime = 0;
    else
        Glint(_curTime >= biliTime ? 0
                                   : minValue + curve.Evaluate(_curTime / biliTime) * (maxValue - minValue));
}

void AutoRotateModel::OnFrame() {
    for (auto& child : sceneObject().children())
        if (child->activeInHierarchy())
            child->transform().rotation(
                Quaternion::AngleAxis(-speed * Time::unscaledDeltaTime(), Vector3::up) *
                child->transform().rotation());
}

void Glimpse::OnTriggerEnter(Collider& other) {
    if (NormalTrigger::IsPlayer(other)) isInside = true;
}

void Glimpse::OnTriggerExit(Collider& other) {
    if (NormalTrigger::IsPlayer(other)) isInside = false;
}

// Whoever wakes there, or comes in by a scene or in a fight, sees it afterwards.
void Glimpse::OnFrame() {
    auto& player = Player::player;
    if (!isInside || isOver || !moment || !player || BattleController::isBeginning()) return;
    if (player->inTimeline || player->fightState == PlayerFightState::Fight) return;
    isOver = true;
    Show();
}

Method Glimpse::Show() {
    moment->SetActive(true);
    if (until) until->SetActive(false);
    co_await Async::WaitforSeconds(seconds, this);
    moment->SetActive(false);
}

void Glimpse::OnDestroyed() {
    Async::StopAsync(this);
}
