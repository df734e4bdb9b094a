#include "game/player/PlayerBody.h"

#include "engine/platform/Device.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/Setting.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/player/PlayerCtrl.h"
#include "game/player/body/PlayerDodge.h"
#include "game/player/body/PlayerPush.h"
#include "game/player/cameras/GameCameraCtrl.h"
#include "game/player/weapons/Weapon.h"

constexpr float steepestLook = 60;  // degrees, up and down

void PlayerBody::OnCreated() {
    characterController = sceneObject().GetComponent<CharacterController>();
    if (standSensors) standSensorPoints = standSensors->GetComponentsInChildren<PlayerSensorPoint>(true);
    if (crouchSensors) crouchSensorPoints = crouchSensors->GetComponentsInChildren<PlayerSensorPoint>(true);
}

void PlayerBody::OnAfterFrame() {
    if (push->Move(TimeHelper::unscaledDeltaTime())) return;
    canStand = !isSquat || characterController->HasRoom(argConfig->standHeight + 0.15f);
}

bool PlayerBody::InScene() const {
    return inTimeline || AnyStation(Station::Ass | Station::Excute | Station::Death);
}

bool PlayerBody::NotMove() const {
    return push->isImpactMove() || InScene() || AnyStation(Station::Story | Station::Dodge);
}

bool PlayerBody::NotRun() const {
    return AnyStation(Station::Crouch | Station::Weak) || !canStand || isSquat ||
           !AboveFlow::teachingIsStart(TeachingName::RunTeaching);
}

float PlayerBody::MoveSpeed() const {
    auto& att = playerAtt;
    float posture = isSquat ? att.crouchMovek.value() : 1;
    float haste = IsRun ? att.runMoveK.value() : 1;
    return att.moveSpeed * posture * haste * moveMul;
}

Gait::Pace PlayerBody::StepPace() const {
    auto& tuning = *argConfig;
    if (IsRun) return {tuning.runAudioTime, tuning.walkAudio, 0.9f, 1.7f};
    if (isSquat) return {tuning.squatWalkAudioTime, tuning.squatWalkAudio, 0.25f, 0.8f};
    return {tuning.walkAudioTime, tuning.walkAudio, 0.6f, 1};
}

void PlayerBody::MakeNoise() {
    float range = isSquat ? argConfig->squatStepRange
                  : IsRun ? argConfig->runStepRange * (1 - RSRang)
                          : argConfig->stepRange * (1 - MSRang);
    if (auto monsters = BattleController::GetCtrl<IMonsterCtrl>())
        monsters->TrySensorMonster(SensorMonsterType::Walk, CenterPostion(), range);
}

void PlayerBody::StartMove(EInputType) {
    gait()->Step(StepPace());
    moveInput = true;
}

void PlayerBody::StopMove() {
    stick = {};
    moveInput = isMoving = false;
    gait()->Stop();
    StopRun();
}

void PlayerBody::StartRun() {
    if (IsRun || NotRun() || stick.y < 0) return;
    IsRun = true;
    AddStation(Station::Running);
    if (currentWeapon) currentWeapon->SetRunStation(true);
}

void PlayerBody::StopRun() {
    if (!std::exchange(IsRun, false)) return;
    RemoveStation(Station::Running);
    if (currentWeapon) currentWeapon->SetRunStation(false);
}

Vector2 PlayerBody::wantedWay() const {
    return stickWay().SquaredLength() > 0.001f ? stick : currentMoveInput;
}

void PlayerBody::Walk(float seconds) {
    // The stick tells where to go, not how fast.
    Vector2 wanted = moveInput && !NotMove() ? stick.Normalized() : Vector2();
    currentMoveInput =
        SmoothDamp(currentMoveInput, wanted, moveValocity, moveSmoothTime * (moveInput ? 1 : 0.5f), seconds);
    isMoving = moveInput && currentMoveInput.SquaredLength() > 0.001f;
    if (currentWeapon) currentWeapon->Movement(currentMoveInput);
    if (IsRun && NotRun()) StopRun();
    if (IsRun && strength > 0) ChangeStrength(-argConfig->runStrengthExpend * seconds);
    speed = SmoothDamp(speed, MoveSpeed(), speedChange, moveSmoothTime, seconds);

    auto& body = *characterController;
    bool wasGrounded = body.isGrounded();
    Vector3 way = transform().rotation() * Vector3{currentMoveInput.x, 0, currentMoveInput.y} * speed;
    // In the air one steers a little: enough to come off an edge.
    moveDir = wasGrounded ? way : Vector3::MoveTowards(moveDir, way, 4 * seconds);
    if (ContainStation(Station::Dodge)) moveDir = dodge->Move(seconds);
    Vector3 from = transform().position();
    // Slow motion is for the others; where time stands still, the player does, too.
    if (TimeHelper::timeScale() > 0.01f) body.SimpleMove(moveDir, seconds);
    gone = (transform().position() - from) / seconds;
    body.isGrounded() ? Tread(wasGrounded, seconds) : void(falling = -gone.y);
}

void PlayerBody::Tread(bool wasGrounded, float seconds) {
    if (IsAlive()) footing = transform().position();
    if (!wasGrounded) {
        gait()->Bend(std::min(falling, 8.0f));
        if (falling > 2) gait()->Step(StepPace());
    }
    float pace = currentSpeed() / std::max(MoveSpeed(), 0.1f);
    // Who pushes against a wall stands.
    if (!isMoving || ContainStation(Station::Dodge) || pace < 0.15f) return;
    auto steps = StepPace();
    steps.sway *= Clamp01(pace);
    gait()->Walk(steps, seconds);
}

void PlayerBody::Squat(bool down) {
    if (down == std::exchange(isSquat, down)) return;
    auto& tuning = *argConfig;
    float height = down ? tuning.squatHeight : tuning.standHeight;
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

void PlayerBody::Rotate(Vector2 pixels) {
    if (InScene()) return;
    Turn(pixels * (argConfig->rotateSpeed * Setting::controllerSetting.sensitivity.value()));
    draggedLook = pixels;
}

void PlayerBody::Turn(Vector2 degrees) {
    auto& neck = *cameraRoot;
    float pitch = std::remainder(neck.localEulerAngles().x, 360.0f) - degrees.y;
    neck.localEulerAngles({std::clamp(pitch, -steepestLook, steepestLook), 0, 0});
    transform().localEulerAngles({0, transform().localEulerAngles().y + degrees.x, 0});
}

// The hands lag behind the eyes, by how fast these turn.
void PlayerBody::Look(float seconds) {
    Vector2 pull = std::exchange(draggedLook, {}) / (seconds * 60);  // pixels in a sixtieth
    currentRotateInput = SmoothDamp(currentRotateInput, pull, rotateValocity,
                                    rotateSmoothTime * (rotateInput ? 1 : 0.5f), seconds);
    isRotate = currentRotateInput.SquaredLength() > (rotateInput ? 0.001f : 10);
    if (currentWeapon) currentWeapon->Rotate(currentRotateInput / 100);
}

void PlayerBody::UpdateGyro(float seconds) {
    auto& gyro = Setting::controllerSetting.gyro;
    auto level = BattleController::GetCtrl<PlayerCtrl>();
    if (!gyro.isOpen || InScene() || (level && !level->isScreenOpen())) return;
    Vector3 rate = Device::gyroscopeRate();
    constexpr float degrees = 60;  // a second for each radian: about as far as the pad itself
    if (rate.Length() > 0.01f) Turn(Vector2{-rate.y, rate.x} * (gyro.value() * degrees * seconds));
}

void PlayerBody::LevelView() {
    Tweens::RotateLocal(*cameraRoot, Quaternion(), 0.2f).Unscaled().Id(*cameraRoot);
}

void PlayerBody::DoEvCamFov(float target, float seconds) {
    if (fovTween) fovTween->Kill();
    fovTween = Tweens::To<float>([eyes = evCamera] { return eyes->fieldOfView; },
                                 [eyes = evCamera, hands = effectCamera](float degrees) {
                                     eyes->fieldOfView = degrees;
                                     if (hands) hands->fieldOfView = degrees;
                                 },
                                 target, seconds)
                   .Unscaled()
                   .With(*evCamera);
}

void PlayerBody::OpenPlayerCamera() {
    if (cameraCtrl) cameraCtrl->OpenCamera();
}

void PlayerBody::ClosePlayerCamera() {
    if (cameraCtrl) cameraCtrl->CloseCamera();
}

void PlayerBody::PutAt(const Transform& place) {
    transform().position(place.position());
    transform().localEulerAngles({0, place.eulerAngles().y, 0});
    moveDir = {};
}

float PlayerBody::AsideOfLook(const Vector3& place) const {
    Vector3 way = place - transform().position();
    return Vector3::Angle(transform().forward(), Flat(way));
}
