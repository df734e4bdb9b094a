#include "game/player/Player.h"

#include "engine/asset/Assets.h"
#include "engine/audio/AudioSource.h"
#include "engine/math/Scalar.h"
#include "engine/time/Tween.h"
#include "framework/core/ExtendUtil.h"
#include "framework/core/TimeHelper.h"
#include "framework/ui/Setting.h"
#include "game/data/DataMgr.h"
#include "game/data/PlayerTables.h"

Ref<Player> Player::player;

void Player::OnCreated() {
    player = this;
    body = sceneObject().GetComponent<CharacterController>();
    if (auto row = DataMgr::Instance().GetSqlService<Project::Data::PlayerData>().Where(
            [](auto&) { return true; })) {
        state.hp = state.maxHp = ExtendUtil::ToFloat(row->hp);
        state.strength = state.maxStrength = ExtendUtil::ToFloat(row->strength);
        state.energy = state.maxEnergy = ExtendUtil::ToFloat(row->energy);
        moveSpeed = ExtendUtil::ToFloat(row->moveSpeed);
        crouchMovek = ExtendUtil::ToFloat(row->crouchMovek);
        runMoveK = ExtendUtil::ToFloat(row->runMoveK);
    }
}

IBattlePlayer::Condition Player::condition() const {
    auto now = state;
    now.canStand = canStand();
    return now;
}

bool Player::canStand() const {
    return !state.isSquat || body->HasRoom(standHeight + 0.15f);
}

void Player::Listen(Callback<PlayerStation> added, Callback<PlayerStation> removed) {
    onAdd.Add(std::move(added));
    onRemove.Add(std::move(removed));
}

void Player::AddStation(PlayerStation flag) {
    if (ContainStation(flag)) return;
    station = station | flag;
    onAdd(flag);
}

void Player::RemoveStation(PlayerStation flag) {
    if (!ContainStation(flag)) return;
    station = station & ~flag;
    onRemove(flag);
}

void Player::StartMove(EInputType) {
    Footstep();
    stepTime = 0;
    moveInput = true;
}

void Player::Movement(Vector2 wanted, EInputType) {
    direction = wanted;
}

void Player::StopMove() {
    moveInput = false;
    direction = {};
    StopRun();
}

float Player::MoveSpeed() const {
    return moveSpeed * (state.isSquat ? crouchMovek : 1) * (state.isRun ? runMoveK : 1);
}

void Player::OnFrame() {
    float seconds = TimeHelper::unscaledDeltaTime();
    if (seconds <= 0) return;
    if (dodgeLeft > 0) {
        dodgeLeft -= seconds;
        body->SimpleMove(dodgeDir * dodgeSpeed);
        if (dodgeLeft <= 0) RemoveStation(PlayerStation::Dodge);
        return;
    }
    float smooth = moveSmoothTime * (moveInput ? 1 : 0.5f);
    currentMoveInput = SmoothDamp(currentMoveInput, direction, moveVelocity, smooth, seconds);

    // The stick gives the direction. How far it is pushed only tells when the feet begin.
    Vector3 pace;
    float push = std::min(currentMoveInput.Length(), 1.0f);
    if (push > 0.03f)
        pace = transform().rotation() * Vector3{currentMoveInput.x, 0, currentMoveInput.y}.Normalized() *
               MoveSpeed() * Clamp01(push * 4);
    body->SimpleMove(pace);

    if (!moveInput || push <= 0.03f) return;
    stepTime += seconds;
    if (stepTime < (state.isRun ? runAudioTime : state.isSquat ? squatWalkAudioTime : walkAudioTime)) return;
    stepTime = 0;
    Footstep();
}

void Player::Footstep() {
    auto feet = sceneObject().GetComponent<AudioSource>();
    if (!feet || walkAudio.empty()) return;
    feet->clip = Assets::Get<AudioClip>(walkAudio[audioIndex++ % walkAudio.size()]);
    feet->volume = state.isSquat ? 0.15f : 0.5f;
    feet->Play();
}

void Player::Rotate(Vector2 pixels) {
    float factor = rotateSpeed * Setting::controllerSetting.sensitivity.value();
    float pitch = std::remainder(cameraRoot->localEulerAngles().x, 360.0f) - factor * pixels.y;
    cameraRoot->localEulerAngles({std::clamp(pitch, -60.0f, 60.0f), 0, 0});
    transform().localEulerAngles({0, transform().localEulerAngles().y + factor * pixels.x, 0});
}

void Player::SetFieldOfView(float degrees) {
    Tweens::To<float>([eye = evCamera] { return eye->fieldOfView; },
                      [eye = evCamera](float value) { eye->fieldOfView = value; }, degrees, 0.2f)
        .With(*evCamera);
}

void Player::StartRun() {
    if (state.isRun || state.isSquat || currentMoveInput.y < 0) return;
    state.isRun = true;
    AddStation(PlayerStation::Running);
    SetFieldOfView(70);
}

void Player::StopRun() {
    if (!std::exchange(state.isRun, false)) return;
    RemoveStation(PlayerStation::Running);
    SetFieldOfView(60);
}

void Player::StandOrSquat() {
    if (!canStand()) return;
    float height = state.isSquat ? standHeight : squatHeight;
    Tweens::Kill(*this);
    Tweens::MoveLocal(*cameraRoot, {0, height, 0}, 0.3f).Unscaled().Id(*this);
    state.isSquat = state.notRun = !state.isSquat;
    body->center = {0, height * 0.5f + 0.075f, 0};
    body->height = height + 0.15f;
    if (!state.isSquat) return RemoveStation(PlayerStation::Crouch);
    StopRun();
    AddStation(PlayerStation::Crouch);
}

void Player::Dodge() {
    if (ContainStation(PlayerStation::Dodge) || !canStand()) return;
    if (state.isSquat) StandOrSquat();
    Vector3 way{currentMoveInput.x, 0, currentMoveInput.y};
    if (currentMoveInput.SquaredLength() <= 0.001f) way = {0, 0, -1};
    dodgeDir = (transform().rotation() * way).Normalized();
    dodgeLeft = dodgeTime;
    AddStation(PlayerStation::Dodge);
}
