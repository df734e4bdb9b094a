#include <algorithm>
#include <cmath>

#include "framework/core/run/GameDebug.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/kit/PhysicsTools.h"
#include "game/monsters/Monster.h"
#include "game/monsters/MonsterBehaviors.h"
#include "game/player/Player.h"
#include "game/props/doors/Door.h"

using Flag = MonsterStation;

// Walking

bool Monster::IsWallBetween(const Vector3& one, const Vector3& other, float height) {
    constexpr float aside = 0.2f, hand = 0.05f;  // metres; a hand doesn't fit beside a door
    Vector3 way = other - one, right = Vector3::Cross(Vector3::up, way).Normalized();
    auto isBlocked = [&](float side) {
        RaycastHit wall;
        return Physics::SphereCast({one + Vector3::up * height + right * side, way.Normalized()}, hand,
                                   way.Length(), wall, MaskLayer::obstacal);
    };
    return way.Length() > 0 && isBlocked(-aside) && isBlocked(aside);
}

bool Monster::HasWayToPlayer(float height) const {
    return Player::player && !IsWallBetween(transform().position(), Player::player->chasePoint(), height);
}

bool Monster::IsOpenToBlows(const Vector3& from, const Vector3& to) {
    constexpr float higher = 0.95f, lower = 0.7f;  // metres
    float rise = to.y - from.y;
    return rise < higher && rise > -lower && !IsWallBetween(from, to);
}

// In a corner, behind a jar or a wreath somebody stands where nobody walks, and yet within a blow's reach: so
// many metres from where the way to him ends. 0: he is farther away, on a terrace, or behind a wall or a
// closed door.
static float Lacks(const Vector3& end, const Vector3& point) {
    constexpr float blow = 2;  // metres
    float metres = (point - end).Length();
    return metres < blow && Monster::IsOpenToBlows(end, point) ? metres : 0;
}

// Of who stands in a room's corner the nearest ground may lie beyond its wall: then the nearest on his side.
static bool FindGroundBeside(const Vector3& point, unsigned areas, Vector3& ground) {
    if (Navigation::FindNearest(point, 2, ground, areas) && Monster::IsOpenToBlows(ground, point))
        return false;
    float least = 0;
    for (int turn = 0; turn < 360; turn += 30) {
        Vector3 aside = Quaternion::Euler(0, float(turn), 0) * Vector3{0, 0, 1.2f}, found;
        float lacks = Navigation::FindNearest(point + aside, 0.6f, found, areas) ? Lacks(found, point) : 0;
        if (lacks > 0 && (least == 0 || lacks < least)) least = lacks, ground = found;
    }
    return least > 0;
}

bool Monster::MoveTo(MoveStyle type, const Vector3& point, MoveCall callback) {
    auto nav = navMoveCtrl();
    if (!isAlive() || ContainStation(Flag::Wait) || !nav) return false;
    Vector3 goal = point, edge;
    bool found = navmesh().CalculatePath(point, sensorPath);
    bool complete = found && sensorPath.status == PathStatus::Complete;
    wayLacks = found && !complete ? Lacks(sensorPath.corners.back(), point) : 0;
    if (found && !complete && wayLacks == 0 && FindGroundBeside(point, navmesh().areaMask, edge) &&
        navmesh().CalculatePath(edge, sensorPath))
        wayLacks = Lacks(sensorPath.corners.back(), point);
    if (wayLacks > 0)
        goal = sensorPath.corners.back();
    else if (!complete && (found || isOnMesh()) &&
             !Navigation::IsFree(transform().position(), point, edge, navmesh().areaMask))
        goal = edge;
    if (idleStyle) idleStyle->BreakFree();
    auto moved = [self = Ref<Monster>(this), complete, callback = std::move(callback)](bool arrived) {
        if (!self) return;
        if (arrived) self->Arrive(complete);
        if (callback) callback(arrived);
    };
    if (!nav->MoveTo(goal, moved)) return false;
    SwitchMoveStyle(type);
    return true;
}

bool Monster::MoveTo(const Vector3& point, MoveCall callback) {
    return MoveTo(_moveStyle == MoveStyle::None ? MoveStyle::Walk : _moveStyle, point, std::move(callback));
}

void Monster::Arrive(bool wholeWay) {
    if (wholeWay || IsOnAttackRange()) return Idle(0);
    // Nobody can be reached from here.
    if (auto skills = skillCtrl())
        skills->BreakSkill(BreakSkillFlag::WithAnimation | BreakSkillFlag::BreakAction);
    RoarAndReset();
}

void Monster::Idle(int) {
    RemoveStation(Flag::Paraller);
    SwitchMoveStyle(MoveStyle::None);
}

bool Monster::SwitchMoveStyle(MoveStyle style) {
    if (!isAlive() || _moveStyle == style) return false;
    _moveStyle = style;
    if (auto ctrl = animatorCtrl()) ctrl->SetFloat("moveStyle", float(style), 0.2f);
    if (style != MoveStyle::None && idleStyle) idleStyle->BreakFree();
    onSwitchStation();
    return true;
}

void Monster::idleStatus(MonsterIdleStatus value) {
    _idleStatus = value;
    animator().SetFloat("IdleStatus", float(value));
    if (collider) collider->sceneObject().SetActive(value != MonsterIdleStatus::Sleep);
}

void Monster::ResetToBorn(bool addTired, CompleteCall callback) {
    if (!AddStation(Flag::ResetToBorn)) return GameDebug::LogError(logName(), " 已经有Reset了");
    BreakAction();
    StopWait(true);
    if (addTired) Tire();
    SwitchFightState(FightState::Normal, true);
    whenHome = std::move(callback);
    GoHome();
}

void Monster::GoHome() {
    auto arrive = [self = Ref<Monster>(this)](bool arrived) {
        if (arrived && self) self->ComeHome();
    };
    auto& creator = editorData.creator;
    if (creator && MoveTo(MoveStyle::Walk, creator->transform().position(), arrive)) return;
    GameDebug::LogWarn(logName(), " can't walk home");
    RemoveStation(Flag::ResetToBorn);
    SwitchBehaviorTree(EnumName(editorData.resetStation.behavior), editorData.resetStation.args());
}

void Monster::ComeHome() {
    if (_fightState != FightState::Normal || !editorData.creator) return;
    auto& home = editorData.creator->transform();
    // Stopped on its way it isn't there yet, and goes on.
    float lacks = (home.position() - transform().position()).Length();
    if (lacks > 1 && navMoveCtrl() && navMoveCtrl()->CanMoveTo(home.position())) return;
    SettleDown(home.position() + home.forward());
}

void Monster::SettleDown(const Vector3& ahead) {
    BreakAction();
    LookAtPoint(ahead);
    SwitchStation(editorData.resetStation.flags());
    SwitchBehaviorTree(EnumName(editorData.resetStation.behavior), editorData.resetStation.args());
    if (auto call = std::exchange(whenHome, nullptr)) call();
}

// A leap or a crowd may have left it where nobody can walk.
void Monster::StepBackOnGround() {
    if (!hasNavmesh() || !navmesh().enabled() || isOnMesh()) return;
    Vector3 at = transform().position(), ground;
    if (Navigation::FindNearest(at, 4, ground, navmesh().areaMask) && navmesh().Warp(ground)) return;
    if (auto& creator = editorData.creator) navmesh().Warp(creator->transform().position());
}

// On its way home, by a crowd that doesn't let it through.
bool Monster::IsHeldUp() {
    Vector3 at = transform().position();
    if (!ContainStation(Flag::ResetToBorn) || (at - heldUpAt).Length() > 0.5f) heldUpAt = at, heldUp = 0;
    heldUp += GetDelatime();
    return heldUp > 12;
}

// Something that caught its eye for a moment may have ended its way home, or its search. It always finishes
// them. Who can't get home settles where it stands, with its eyes on those in its way.
void Monster::FinishWhatItIsAbout() {
    if (IsHeldUp() && editorData.creator) {
        MoveTo(transform().position());
        return SettleDown(editorData.creator->transform().position());
    }
    auto nav = navMoveCtrl();
    bool isIdle = nav && nav->station() == MoveStation::Idle && !isParalysis() &&
                  !AnyStation(Flag::Wait | Flag::Roar | Flag::Alarm | Flag::CheckLook | Flag::WakeUp);
    if (!isIdle || _fightState == FightState::Fight) return;
    if (ContainStation(Flag::ResetToBorn)) {
        if (_fightState == FightState::Normal) GoHome();
    } else if (behavior<CheckTarget>() && !isSeePlayer()) {
        ResetToBorn(false);
    }
}

Method Monster::Tire() {
    Routines::Stop(*this, &tiredKey);
    isTired = true;
    co_await Routines::Seconds(*this, 1, &tiredKey);
    isTired = false;
}

void Monster::RoarAndReset() {
    Roar([self = Ref<Monster>(this)] {
        if (self && self->isAlive()) self->ResetToBorn(true);
    });
}

// A closed door before its eyes, on its way. One that doesn't open for it sends it home.
void Monster::CheckOpenDoor(float distance) {
    auto nav = navMoveCtrl();
    if (distance <= 0 || !eye || !nav || nav->station() == MoveStation::Idle) return;
    Vector3 way = navmesh().steeringTarget() - transform().position();
    RaycastHit hit;
    if (way.Length() < 0.01f || !PhysicsTools::Raycast(eye->transform().position(), way.Normalized(), hit,
                                                       std::min(way.Length(), distance), MaskLayer::door))
        return;
    auto& leaf = hit.collider->sceneObject();
    auto door = leaf.tag == "Door" ? leaf.GetComponentInParent<Door>() : Ref<Door>();
    if (!door || !door->ContainStation(PropsStation::Off)) return;
    if (door->Interactive(true)) return WaitWhile(door->openDoorTime + 0.5f, false);
    float away = (door->transform().position() - transform().position()).Length();
    if (!ContainStation(Flag::Wait) && !isTired && away <= navmesh().remainingDistance()) RoarAndReset();
}

Vector3 Monster::GetPatrolPoint(int& index) {
    auto& creator = editorData.creator;
    int count = creator ? int(creator->patrolPoint.size()) : 0;
    if (!count) {
        GameDebug::LogError(logName(), " 巡逻点出错");
        return transform().position();
    }
    int now = index % count;
    Vector3 point = creator->patrolPoint[size_t(now)]->position();
    if (count == 1) return point;
    if (creator->patrolType == PatrolType::Loop) {
        index++;
    } else if (creator->patrolType == PatrolType::Random) {
        do {
            index = Random::Range(0, count);
        } while (index == now);
    } else {
        if (now == 0 || now + 1 == count) patrolforward = now == 0;
        index = now + (patrolforward ? 1 : -1);
    }
    return point;
}

// Its set pieces. A flag that an animation would end is also ended when there is no such animation.

bool Monster::Alarm() {
    if (isParalysis() || !fightAlerm || !AddStation(Flag::Alarm)) return false;
    if (Player::player) LookAtPoint(Player::player->chasePoint());
    bool plays = PlayAnimation("alarm", 0, AnimationFlag::None, [self = Ref<Monster>(this)] {
        if (self) self->RemoveStation(Flag::Alarm);
    });
    if (plays) return true;
    if (auto ctrl = animatorCtrl()) ctrl->BreakAnimation(0, true);
    RemoveStation(Flag::Alarm);
    return false;
}

bool Monster::Roar(CompleteCall callback) {
    if (isParalysis() || !AddStation(Flag::Roar)) return false;
    RemoveStation(Flag::Paraller);
    RemoveStation(Flag::ResetToBorn);
    auto over = [self = Ref<Monster>(this), callback] {
        if (callback) callback();
        if (self) self->RemoveStation(Flag::Roar);
    };
    if (!PlayAnimation("roar", 0, AnimationFlag::None, over)) return over(), false;
    if (_target && Player::player) LookAtPoint(Player::player->chasePoint());
    tili = data().MonsterStrength;
    return true;
}

void Monster::Check(CompleteCall callback) {
    if (!AddStation(Flag::CheckLook)) return;
    RemoveStation(Flag::ResetToBorn);
    checkPlay = PlayAnimation("look", 0);
    if (!checkPlay) {
        RemoveStation(Flag::CheckLook);
        if (callback) callback();
        return;
    }
    checkPlay->SetLoop(-1);
    LookAround(std::move(callback));
}

Method Monster::LookAround(CompleteCall callback) {
    co_await Routines::Seconds(*this, 5, &checkKey);
    if (!isAlive() || _fightState == FightState::Fight) co_return;
    StopCheck();
    if (auto ctrl = animatorCtrl()) ctrl->BreakAnimation(0, true);
    SwitchFightState(FightState::Normal, true);
    if (!ContainStation(Flag::ResetToBorn)) ResetToBorn(false, std::move(callback));
}

bool Monster::StopCheck() {
    if (!RemoveStation(Flag::CheckLook)) return false;
    Routines::Stop(*this, &checkKey);
    // The look goes on for ever by itself.
    if (auto play = std::exchange(checkPlay, nullptr); play && !play->isComplete())
        if (auto ctrl = animatorCtrl()) ctrl->BreakAnimation(0, true);
    return true;
}

void Monster::WaitWhile(float time, bool startIdleStyle, CompleteCall callback) {
    if (!AddStation(Flag::Wait)) return;
    bool moves = idleStyle && startIdleStyle;
    StopWait(false);
    if (moves)
        idleStyle->Style();
    else
        animator().layerWeight(2, 1);
    EndWait(time, startIdleStyle, std::move(callback));
}

Method Monster::EndWait(float time, bool startIdleStyle, CompleteCall callback) {
    waits = true;
    co_await Routines::Seconds(*this, time, &waitKey);
    if (startIdleStyle)
        waits = false;
    else
        StopWait(true);
    RemoveStation(Flag::Wait);
    if (callback) callback();
}

void Monster::StopWait(bool removeStation) {
    if (std::exchange(waits, false)) {
        Routines::Stop(*this, &waitKey);
        animator().layerWeight(2, 0);
    }
    if (removeStation) RemoveStation(Flag::Wait);
}

MonsterIdleStatus Monster::WakeUpFromSleep(CompleteCall callback) {
    MonsterIdleStatus was = _idleStatus;
    if (was == MonsterIdleStatus::Sleep) {
        AddStation(Flag::WakeUp);
        idleStatus(MonsterIdleStatus::Normal);
        SwitchFightState(FightState::Alert, true);
        auto play = PlayAnimation("wakeUp", 0);
        auto awake = [self = Ref<Monster>(this), callback](bool complete) {
            if (self) self->RemoveStation(Flag::WakeUp);
            if (self && complete && callback) callback();
        };
        if (!play) return awake(true), was;
        play->onStationChange.Add([awake](AnimationPlay& play) {
            if (play.isComplete()) awake(play.station() == AnimationPlayStation::Complete);
        });
    } else if (was == MonsterIdleStatus::MoBai) {
        idleStatus(MonsterIdleStatus::Normal);
        animator().CrossFadeInSeconds(GetLayerDefaultAnimation(0), 0.1f, 0);
        if (callback) callback();
    } else if (!ContainStation(Flag::WakeUp) && callback) {
        callback();
    }
    return was;
}

void Monster::LookAtPoint(const Vector3& point, CompleteCall callback) {
    if (isFrozen()) return;
    if (lookTweener) lookTweener->Kill();
    Vector3 way = point - transform().position();
    way.y = 0;
    if (way.Length() < 0.01f) {
        if (callback) callback();
        return;
    }
    float speed = _currentLevel ? _currentLevel->attribute.rotateSpeed : 0;
    float seconds = speed > 0 ? 100 / speed : 0;
    Quaternion goal = Quaternion::LookRotation(way);
    // Begun anew in each frame, it goes on as fast as it turns already. From a stand it gathers way.
    constexpr float fastest = 2;  // times as fast as on the whole
    float rest = DeltaAngle(transform().eulerAngles().y, goal.EulerAngles().y);
    float begins = rest != 0 ? std::clamp(turning * seconds / rest, 0.0f, fastest) : 0;
    Tween& turn = Tweens::Rotate(transform(), goal, seconds);
    turn.Id(sceneObject()).SetEase(Curve{{{0, 0, 0, begins}, {1, 1, 0, 0}}});
    if (callback) turn.OnComplete(std::move(callback));
    lookTweener = turn;
}

// One that stands and waits for its moment doesn't turn its back on the player.
void Monster::FaceTarget() {
    auto nav = navMoveCtrl();
    if (!_target || !Player::player || lookTweener || isParalysis() ||
        AnyStation(Flag::Alarm | Flag::Roar | Flag::WakeUp | Flag::Born | Flag::TimeLine) ||
        (nav && nav->station() != MoveStation::Idle))
        return;
    Vector3 way = Player::player->chasePoint() - transform().position();
    if (Vector3::Angle(transform().forward(), Flat(way)) > 15) LookAtPoint(Player::player->chasePoint());
}

void Monster::FacePlayer() {
    if (!Player::player) return;
    Vector3 way = Flat(Player::player->chasePoint() - transform().position());
    if (way.Length() > 0.01f) transform().rotation(Quaternion::LookRotation(way));
}

Method Monster::WaitRemoveHit() {
    StopRemoveHit();
    co_await Routines::Seconds(*this, 7, &hitKey);
    RemoveStation(Flag::HitParalysis);
}
void Monster::StopRemoveHit() {
    Routines::Stop(*this, &hitKey);
}

Ref<AudioSourceProxy> Monster::PlayAudio(const std::string& key, int animatorLayer, MonsterAudioType part,
                                         AudioFlag flag) {
    auto sounds = GetAgentCtrl<MonsterAudioCtrl>();
    return sounds ? sounds->PlayAudio(key, animatorLayer, part, flag) : Ref<AudioSourceProxy>();
}

// Scenes

void Monster::OnMosterTimeLine(Ref<IMonster> subject, TimeLineType type) {
    if (!isAlive()) return;
    bool isSubject = subject.Handle() == Handle();
    Tweens::Kill(sceneObject());
    if (isSubject && type != TimeLineType::GetOut) BreakAction();
    if (ContainStation(Flag::Rip))
        animator().speed = 0;
    else if (_idleStatus == MonsterIdleStatus::Normal)
        animator().layerWeight(2, 1);
    AddStation(Flag::TimeLine);
    if (auto sounds = GetAgentCtrl<MonsterAudioCtrl>()) sounds->PauseAudio();
}

void Monster::OnMosterEndTimeLine(Ref<IMonster> subject, TimeLineType) {
    if (!isAlive()) return;
    RemoveStation(Flag::TimeLine);
    if (subject.Handle() == Handle()) RemoveStation(Flag::Attack);
    animator().layerWeight(2, 0);
    if (ContainStation(Flag::Rip)) animator().speed = 1;
    if (auto sounds = GetAgentCtrl<MonsterAudioCtrl>()) sounds->ResumeAudio();
}
