// What the battle screen asks of the player.
#include "engine/time/Time.h"
#include "framework/core/events/EventKeys.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/Setting.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/TextTipType.h"
#include "game/player/Player.h"

constexpr float steepestLook = 60;  // degrees, up and down

bool Player::InScene() const {
    return inTimeline || Has(_station, Station::Ass | Station::Excute | Station::Death);
}

bool Player::NotMove() const {
    return isImpactMove || InScene() || Has(_station, Station::Story | Station::Dodge);
}

bool Player::NotRun() const {
    return Has(_station, Station::Crouch | Station::Weak) || !canStand || isSquat ||
           !AboveFlow::teachingIsStart(TeachingName::RunTeaching);
}

float Player::MoveSpeed() const {
    float posture = isSquat ? playerAtt.crouchMovek.value() : 1;
    float haste = IsRun ? playerAtt.runMoveK.value() : 1;
    return moveSpeed * posture * haste * moveMul;
}

Gait::Pace Player::StepPace() const {
    if (IsRun) return {argConfig->runAudioTime, argConfig->walkAudio, 0.9f, 1.7f};
    if (isSquat) return {argConfig->squatWalkAudioTime, argConfig->squatWalkAudio, 0.25f, 0.8f};
    return {argConfig->walkAudioTime, argConfig->walkAudio, 0.6f, 1};
}

void Player::StartMove(EInputType) {
    gait->Step(StepPace());
    moveInput = true;
}

void Player::StopMove() {
    stick = {};
    moveInput = isMoving = false;
    gait->Stop();
    StopRun();
}

void Player::StartRun() {
    if (IsRun || NotRun() || stick.y < 0) return;
    IsRun = true;
    AddStation(Station::Running);
    if (currentWeapon) currentWeapon->SetRunStation(true);
}

void Player::StopRun() {
    if (!std::exchange(IsRun, false)) return;
    RemoveStation(Station::Running);
    if (currentWeapon) currentWeapon->SetRunStation(false);
}

void Player::Rotate(Vector2 pixels) {
    if (InScene() || forceStopRotate) return;
    float factor = argConfig->rotateSpeed * Setting::controllerSetting.sensitivity.value();
    Turn(pixels * factor);
    draggedLook = pixels;
}

void Player::Turn(Vector2 degrees) {
    float pitch = std::remainder(cameraRoot->localEulerAngles().x, 360.0f) - degrees.y;
    cameraRoot->localEulerAngles({std::clamp(pitch, -steepestLook, steepestLook), 0, 0});
    transform().localEulerAngles({0, transform().localEulerAngles().y + degrees.x, 0});
}

// What is asked for during a dodge is done after it. The last wish counts.
bool Player::IsLater(void (Player::*wish)()) {
    if (!ContainStation(Station::Dodge)) return false;
    afterDodge = wish;
    return true;
}

void Player::StandOrSquat() {
    if (IsLater(&Player::StandOrSquat)) return;
    if (!isSquat || canStand) Squat(!isSquat);
}

void Player::Squat(bool down) {
    if (down == std::exchange(isSquat, down)) return;
    float height = down ? argConfig->squatHeight : argConfig->standHeight;
    Tweens::Kill(*this);
    Tweens::MoveLocal(*cameraRoot, {0, height, 0}, 0.3f).SetEase(Ease::InOutSine).Unscaled().Id(*this);
    characterController->center = {0, height * 0.5f + 0.075f, 0};
    characterController->height = height + 0.15f;
    if (standSensors) standSensors->SetActive(!down);
    if (crouchSensors) crouchSensors->SetActive(down);
    if (!down) {
        RemoveStation(Station::Crouch);
        return;
    }
    AddStation(Station::Crouch);
    AudioManager::Play("xiadun1", transform());
}

void Player::Dodge() {
    if (InScene() || ContainStation(Station::Story) || (isSquat && !canStand)) return;
    bool isSecondTap = ContainStation(Station::Dodge) && dodged < dodgeTime / 2;  // of the same fright
    if (isSecondTap || IsLater(&Player::Dodge)) return;
    Squat(false);
    if (ContainStation(Station::Weak))
        return EventCenter::Dispatch(Events::ShowTextTip, TextTipType::Strength);
    ChangeStrength(-argConfig->dodgeExpend);
    // Where the stick points now counts, not where the body was going.
    Vector2 way = moveInput && stick.SquaredLength() > 0.001f ? stick : currentMoveInput;
    if (way.SquaredLength() <= 0.001f) way = {0, -1};
    BreakUsePill();
    PhysicsDodge((transform().rotation() * Vector3{way.x, 0, way.y}).Normalized());
}

void Player::AttackBtnDown() {
    attackButton = {true, true, float(Time::sinceStart())};
    if (currentWeapon) currentWeapon->AttackBtnDown();
}

void Player::AttackBtnUp() {
    attackButton.isDown = false;
    if (currentWeapon) currentWeapon->AttackBtnUp();
}

void Player::AddPill(int count) {
    if (pillCount < MaxPillCount()) pillCount = std::clamp(pillCount + count, 0, MaxPillCount());
}

void Player::ChangeWeapon(const Ref<Weapon>& weapon) {
    if (!weapon || weapon == currentWeapon) return;
    BreakUsePill();
    if (currentWeapon) currentWeapon->TakeBack();
    currentWeapon = weapon;
    weaponManager->ChangeWeapon(weapon);
    if (handKeepers == Keeper()) ShowHands();
}

void Player::UsePill() {
    if (!IsLater(&Player::UsePill)) TakePill();
}

void Player::WeaponQuickChange() {
    if (IsLater(&Player::WeaponQuickChange)) return;
    if (!currentWeapon || currentWeapon->weaponType == WeaponType::Empty) return;
    bool holdsTalisman = currentWeapon->weaponType == WeaponType::Thrown;
    ChangeWeapon(holdsTalisman ? weaponManager->cSwordWeapon : weaponManager->cPaperWeapon);
}

void Player::GetWeapon(int id) {
    weaponManager->OnGetWeapon(id);
}

void Player::RemvoveSlotWeapon(int id) {
    auto next = weaponManager->RemoveSoltWeapon(id);
    ChangeWeapon(next ? next : weaponManager->defualtWeapon);
}

void Player::WeaponUpgrade(int id, int levels) {
    if (auto weapon = weaponManager->FindWeapon(id)) weapon->Upgrade(levels);
}
