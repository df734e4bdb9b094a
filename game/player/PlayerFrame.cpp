// What the player's body does by itself, each frame.
#include "engine/platform/Device.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/ui/Setting.h"
#include "game/flow/BattleController.h"
#include "game/player/PlayerCtrl.h"

void Player::OnFrame() {
    if (IsAlive()) {
        // Squatting is asked first, so it sets the range even if IsRun holds. RSRang and MSRang
        // cut the other two: 0.25 leaves three quarters of the range.
        float range = isSquat ? argConfig->squatStepRange
                      : IsRun ? argConfig->runStepRange * (1 - RSRang)
                              : argConfig->stepRange * (1 - MSRang);
        if (auto monsters = BattleController::GetCtrl<IMonsterCtrl>())
            monsters->TrySensorMonster(SensorMonsterType::Walk, CenterPostion(), range);
    }
    float seconds = TimeHelper::unscaledDeltaTime();
    // Walk and DodgeMove divide by seconds, so a frame without time must end here.
    if (seconds <= 0) return;
    t_hurt = std::max(t_hurt - seconds, 0.0f);
    Walk(seconds);
    Look(seconds);
    UpdateFight();
    // Has is true if either state is there, while ContainStation asks for all the flags it is
    // given. Stamina comes back in unscaled time, energy below in scaled time, so slow motion
    // holds back only energy.
    if (strength < maxStrength && !IsRun && !Has(_station, Station::Dodge | Station::MeleeAttack))
        ChangeStrength(maxStrength * argConfig->strengthRecover * seconds);
    if (energy < maxEnergy && !ContainStation(Station::WaitingAttack))
        ChangeEnergy(argConfig->energyRecover * playerAtt.MpRecoverRate * (1 + faqiCtrl->faqiRecoverMP) *
                     TimeHelper::deltaTime());
    UpdateGyro();
}

// Smooths the stick into a direction and the speed by itself, moves the controller, then compares
// the places before and after. What was really covered, not what was wanted, decides on falling
// and on the steps.
void Player::Walk(float seconds) {
    // The stick tells where to go, not how fast.
    Vector2 wanted = moveInput && !NotMove() ? stick.Normalized() : Vector2();
    currentMoveInput =
        SmoothDamp(currentMoveInput, wanted, moveValocity, moveSmoothTime * (moveInput ? 1 : 0.5f), seconds);
    isMoving = moveInput && currentMoveInput.SquaredLength() > 0.001f;
    if (currentWeapon) currentWeapon->Movement(currentMoveInput);
    if (IsRun && NotRun()) StopRun();
    if (IsRun && strength > 0) ChangeStrength(-argConfig->runStrengthExpend * seconds);
    speed = SmoothDamp(speed, MoveSpeed(), speedChange, moveSmoothTime, seconds);

    // Read before the move, because the move can change it; the two answers together tell a
    // landing from plain walking.
    bool wasGrounded = characterController->isGrounded();
    Vector3 way = transform().rotation() * Vector3{currentMoveInput.x, 0, currentMoveInput.y} * speed;
    // In the air one steers a little: enough to come off an edge.
    moveDir = wasGrounded ? way : Vector3::MoveTowards(moveDir, way, 4 * seconds);
    // A dodge replaces the steered way altogether, on the ground and in the air.
    if (ContainStation(Station::Dodge)) moveDir = DodgeMove(seconds);
    Vector3 from = transform().position();
    // Slow motion is for the others; where time stands still, the player does, too.
    if (TimeHelper::timeScale() > 0.01f) characterController->SimpleMove(moveDir, seconds);
    gone = (transform().position() - from) / seconds;

    if (!characterController->isGrounded()) {
        // Positive on the way down. It keeps its last value from the air, and the landing below
        // bends the gait by it, up to 8.
        falling = -gone.y;
        return;
    }
    if (IsAlive()) footing = transform().position();
    if (!wasGrounded) {
        gait->Bend(std::min(falling, 8.0f));
        if (falling > 2) gait->Step(StepPace());
    }
    // 1 is the full speed for the present gait; the floor of 0.1 keeps the division from blowing
    // up when MoveSpeed is 0.
    float pace = currentSpeed() / std::max(MoveSpeed(), 0.1f);
    // Who pushes against a wall stands.
    if (!isMoving || ContainStation(Station::Dodge) || pace < 0.15f) return;
    auto steps = StepPace();
    steps.sway *= Clamp01(pace);
    gait->Walk(steps, seconds);
}

// Off at once and softer at the end, by the same way at any frame rate.
Vector3 Player::DodgeMove(float seconds) {
    // The share of the way done after a share x of the time is x * (1.6 - 0.6x): 0 at the start,
    // 0.65 at half time, 1 at the end. The speed falls from 1.6 to 0.4 times dodgeSpeed, and the
    // whole way is dodgeSpeed * dodgeTime.
    auto part = [this] { return dodged / dodgeTime * (1.6f - 0.6f * dodged / dodgeTime); };
    float before = part();
    dodged = std::min(dodged + seconds, dodgeTime);
    float way = (part() - before) * dodgeSpeed * dodgeTime;
    if (dodged >= dodgeTime) {
        RemoveStation(Station::Dodge);
        if (currentWeapon) currentWeapon->EndDodge();
        // The wish is cleared before it is called, so one that it sets itself is kept. It runs
        // after the state is gone and the weapon has ended its dodge.
        if (auto wish = std::exchange(afterDodge, nullptr)) (this->*wish)();
    }
    // The way of this frame becomes a velocity, since the caller moves by velocity and seconds.
    return dodgeDir * (way / seconds);
}

// The hands lag behind the eyes.
void Player::Look(float seconds) {
    // The drag is taken out as it is read, so each bit of it turns the view only once.
    currentRotateInput = SmoothDamp(currentRotateInput, std::exchange(draggedLook, {}), rotateValocity,
                                    rotateSmoothTime * (rotateInput ? 1 : 0.5f), seconds);
    // Without a finger on the view, only a strong remaining swing still counts as turning.
    isRotate = currentRotateInput.SquaredLength() > (rotateInput ? 0.001f : 10);
    if (currentWeapon) currentWeapon->Rotate(currentRotateInput / 100);
}

static bool AnyMonsterFights() {
    auto all = IMonsterCtrl::Living();
    return std::any_of(all.begin(), all.end(), [](auto& monster) { return monster->isFighting(); });
}

void Player::UpdateFight() {
    bool fights = (inPrisonFog && !faqiCtrl->faqiImmune) || AnyMonsterFights();
    auto now = fights ? PlayerFightState::Fight : PlayerFightState::Normal;
    // The new state is stored before anyone hears of it, and a frame without a change stops here,
    // so the event and the refill come once for each change.
    if (now == std::exchange(fightState, now)) return;
    EventCenter::Dispatch(Events::PlayerFightStateChange, now);
    if (!fights) ChangeStrength(maxStrength);
}

void Player::UpdateGyro() {
    auto& gyro = Setting::controllerSetting.gyro;
    auto level = BattleController::GetCtrl<PlayerCtrl>();
    if (!gyro.isOpen || InScene() || (level && !level->isScreenOpen())) return;
    Vector3 rate = Device::gyroscopeRate();
    if (rate.Length() > 0.01f) Turn(Vector2{-rate.y, rate.x} * gyro.value());
}

void Player::OnAfterFrame() {
    float seconds = TimeHelper::unscaledDeltaTime();
    if (isImpactMove && seconds > 0) {
        isImpactMove = impact.Length() > 0.2f;
        if (isImpactMove) characterController->Move(impact * seconds);
    }
    // The push fades by a share of what is left: at 0.02 seconds a frame it loses a tenth. It ends
    // in the check above once its length is 0.2 or less.
    impact = Vector3::Lerp(impact, {}, Clamp01(5 * seconds));
    if (ContainStation(Station::DragMove)) {
        if (!dragTarget) return EndDragMove();  // whoever held it is gone
        // Keeps the offset from the target to the body's middle that StartDragMove measured; the
        // controller's centre is taken off because the position is not the middle.
        transform().position(dragTarget->position() - characterController->center + dragOffest);
        return;
    }
    canStand = !isSquat || characterController->HasRoom(argConfig->standHeight + 0.15f);
}

void Player::AddImpact(Vector3 direction, float force) {
    direction = direction.Normalized();
    // A blow that points down lifts instead of pressing the player into the ground.
    direction.y = std::abs(direction.y);
    impact += direction * force;
    isImpactMove = true;
}

void Player::StartDragMove(const Ref<Transform>& target, const Vector3& puller) {
    if (dodgeGodClock && dodgeGodClock->isActive()) return;
    // The timeline is asked first, so that a refused drag leaves no DragMove state behind.
    if (inTimeline || !AddStation(Station::DragMove)) return;
    TakeBody(Keeper::Drag);
    dragOffest = CenterPostion() - target->position();
    dragTarget = target;
    LevelView();
    Vector3 way = puller - transform().position();
    // Only the turn around the upright axis is set, so a puller higher or lower doesn't tilt the
    // body.
    transform().localEulerAngles({0, std::atan2(way.x, way.z) * toDegrees, 0});
    Squat(false);
}

void Player::EndDragMove() {
    RemoveStation(Station::DragMove);
}
