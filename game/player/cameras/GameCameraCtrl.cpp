#include "game/player/cameras/GameCameraCtrl.h"

#include <cmath>

#include "engine/math/Random.h"
#include "engine/math/Scalar.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/waits/Async.h"
#include "game/flow/BattleController.h"
#include "game/flow/BattleKeys.h"
#include "game/player/Player.h"

void GameCameraCtrl::OnCreated() {
    player = sceneObject().GetComponentInParent<Player>();
    if (player) player->cameraCtrl = Ref<GameCameraCtrl>(this);
    evCameraPos = evCamera->transform().localPosition();
    EventCenter::Register(Events::OnWeaponFire, {this, &GameCameraCtrl::OnFire});
}

void GameCameraCtrl::OnFire(Ref<Weapon> weapon) {
    if (weapon) targetValue = std::min(targetValue + float(weapon->weaponAttribute.recoilForce), 60.0f);
}

float GameCameraCtrl::Recoil() {
    float seconds = TimeHelper::unscaledDeltaTime();
    targetValue = std::max(targetValue - seconds * fallValue, 0.0f);
    if (seconds > 0) value = SmoothDamp(value, targetValue, yVelocity, smoothTime, seconds);
    return value;
}

void GameCameraCtrl::Knock(const Vector3& from, float degrees) {
    Vector3 way = transform().InverseTransformDirection(transform().position() - from);
    Vector3 turn = Vector3{way.z, 0, -way.x}.Normalized() * degrees;
    if (knock) knock->Kill();
    knock = Tweens::Start(0.45f, [this, turn](float part, bool) {
                knocked = turn * std::sin(pi * std::sqrt(part));
            }).With(*this);
}

void GameCameraCtrl::Glide(float seconds) {
    glideFrom = transform().position();
    glideTurn = transform().rotation();
    glideTime = seconds;
    glided = 0;
}

void GameCameraCtrl::OnAfterFrame() {
    if (player && player->cameraFllowTrans) {
        auto& wanted = *player->cameraFllowTrans;
        glided = std::min(glided + TimeHelper::unscaledDeltaTime(), glideTime);
        float part = glideTime > 0 ? Eased(Ease::InOutSine, glided / glideTime) : 1;
        transform().position(Vector3::Lerp(glideFrom, wanted.position(), part));
        transform().rotation(Quaternion::Slerp(glideTurn, wanted.rotation(), part) *
                             Quaternion::Euler(knocked + Vector3{-Recoil(), 0, 0}));
    }
    evCamera->transform().localPosition(evCameraPos + shakePos);
}

void GameCameraCtrl::OnDestroyed() {
    Async::StopAsync(this);
    BattleController::Continue(PauseKey::HitPause);
}

Method GameCameraCtrl::OnHit(float duration) {
    BattleController::Pause(PauseKey::HitPause);
    co_await Async::WaitforSecondsRealTime(duration, this);
    BattleController::Continue(PauseKey::HitPause);
}

Method GameCameraCtrl::ShakeCamera(float duration, float strength) {
    if (std::exchange(isShake, true)) co_return;
    for (; duration > 0; duration -= TimeHelper::deltaTime()) {
        float angle = Random::Range(0.0f, 6.2832f), way = std::sqrt(Random::Range(0.0f, 1.0f)) * strength;
        shakePos = {std::cos(angle) * way, std::sin(angle) * way, 0};
        co_await Async::WaitForEndOfFrame(this);
    }
    shakePos = {};
    isShake = false;
}
