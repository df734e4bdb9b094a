#include "game/player/body/PlayerPart.h"

#include "framework/core/events/Announce.h"
#include "framework/core/loading/ObjectPool.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/kit/AudioManager.h"
#include "game/player/Player.h"

PlayerDamage PlayerPart::OnHurt(const PlayerDamage& damage) {
    if (player) player->OnHurt(damage);
    return damage;
}

void PlayerCenterPart::OnCreated() {
    player = sceneObject().GetComponent<::Player>();
}

Vector3 PlayerCenterPart::CheckPositon() const {
    return player->CenterPostion();
}

void PlayerDodgePart::StartClock(const Ref<::Player>& owner, float seconds) {
    if (!owner) return;
    player = owner;
    player->PlayerParts.push_back(this);
    clock = New<Clock>(seconds);
    clock->onComplete.Add({this, &PlayerDodgePart::ClockComplete});
    clock->StartTick();
}

PlayerDamage PlayerDodgePart::OnHurt(const PlayerDamage& damage) {
    if (player && !std::exchange(isStruck, true)) AudioManager::Play("Player_evades", player->transform());
    if (player && clock && clock->currentTime() <= perfectTime) {
        GameDebug::LogError("完美闪避");
        Announce(Events::PerfectDodge);
        Remove();
    }
    return damage;
}

void PlayerDodgePart::Remove() {
    if (!clock || !clock->isActive()) return;
    Pin<Clock> ended = clock;
    ended->Stop();
    ClockComplete();
}

void PlayerDodgePart::ClockComplete() {
    if (!player) return;
    std::erase(player->PlayerParts, Ref<PlayerPart>(this));
    ObjectPool::ReturnToPool(this);
}

void PlayerDodgePart::ReturnToPool() {
    player = nullptr;
    clock = nullptr;
    isStruck = false;
}

bool PlayerSensorPoint::isSenserable() const {
    return ::Player::player && ::Player::player->IsAlive() && sceneObject().activeInHierarchy();
}

void PlayerDeadTrigger::OnTriggerEnter(Collider& other) {
    auto& player = ::Player::player;
    if (player && other.sceneObject().layer == MaskLayer::Playerlayer)
        caught = player->transform().position().y;
}

// Who leaves it below goes on falling.
void PlayerDeadTrigger::OnTriggerExit(Collider& other) {
    if (caught && other.transform().position().y >= *caught) caught.reset();
}

// A scene that has him may yet bring him back.
void PlayerDeadTrigger::OnFrame() {
    auto& player = ::Player::player;
    if (!caught || !player || player->inTimeline) return;
    bool isOut = player->transform().position().y > *caught;
    caught.reset();
    if (isOut || !player->IsAlive()) return;
    player->RemoveStation(PlayerStation::GodState);
    player->OnHurt(2, 0, "3191");  // who feels blows less doesn't survive it either
}
