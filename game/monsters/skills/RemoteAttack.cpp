#include "game/monsters/skills/RemoteAttack.h"

#include "engine/physics/Physics.h"
#include "game/player/Player.h"

void RemoteAttack::OnInit(ISkillObject& owner) {
    MonsterSkill::OnInit(owner);
    AddAnimations();
}

bool RemoteAttack::CanSend() const {
    auto body = monster();
    return body && body->canStrikePlayer();
}

bool RemoteAttack::isWanted() const {
    return IsAble() && IsWithin(0, maxDistance) && (IsWithin(minDistance, maxDistance) || IsHeldOff()) &&
           monster()->HasWayToPlayer(Monster::eyeLevel);
}

// Something keeps it or its blows off: one may go around that before it for ever. Who leans against something
// stands a little beside the ground.
bool RemoteAttack::IsHeldOff() const {
    constexpr float beside = 1;  // metres
    auto body = monster();
    Vector3 here = body->transform().position(), there = PlayerPoint(), end;
    Navigation::IsFree(here, there, end, body->navmesh().areaMask);
    return (there - end).Length() > beside || !Monster::IsOpenToBlows(here, there);
}

// A hand that lies in a door is beyond it, too: from there things fly out on either side.
Vector3 RemoteAttack::OnItsSide(const Vector3& point) const {
    Vector3 here = monster()->transform().position(), way = Flat(point - here);
    RaycastHit wall;
    bool isApart = Physics::SphereCast({here + Vector3::up * Monster::chest, way.Normalized()}, 0.05f,
                                       way.Length(), wall, MaskLayer::obstacal);
    return isApart ? Vector3{here.x, point.y, here.z} : point;
}

Vector3 RemoteAttack::Around(const Vector3& from, const Vector3& to) const {
    return OnItsSide(monster()->transform().position() + RandomHelper::RandomVector3(from, to));
}

void RemoteAttack::Stay() {
    auto body = monster();
    if (!body || !body->navMoveCtrl()) return;
    MoveStyle style = body->moveStyle() == MoveStyle::None ? MoveStyle::Walk : body->moveStyle();
    body->MoveTo(style, body->transform().position());
}

void RemoteAttack::OnReleaseStart() {
    MonsterSkill::OnReleaseStart();
    Stay();
    LookAtPlayer();
    isRaised = true;
    if (auto body = monster(); body && paysAtStart)
        body->AttackMonster::ReduceTili(this);  // also who never does
}

void RemoteAttack::OnActionUpdate(ISkillAction&, float) {
    auto body = monster();
    if (isAim && body && !body->isFrozen()) body->FacePlayer();
    if (isRaised) KeepDistance(room);
}

void RemoteAttack::OnAnimationCallback(const AnimationEvent& event, int index) {
    if (!IsOwnClip(event)) return;
    isRaised = false;
    SetProps(SkillMoment::Blow);
    OnReleaseGo(event, index);
}

bool RemoteAttack::OnBreak(BreakSkillFlag) {
    return true;
}

void RemoteAttack::UpdateTry() {
    auto body = monster();
    constexpr float far = 9;
    if (!keepsComing && body && body->isSeePlayer() && body->toPlayerDistance() < minReleaseDistance)
        Stay();
    else if (keepsComing && body && body->toPlayerDistance() > far)
        Approach(MoveStyle::Run);
    else
        MonsterSkill::UpdateTry();
}

void ThrowAttack::OnReleaseGo(const AnimationEvent&, int index) {
    if (onlyBlow >= 0 && index != onlyBlow) return;
    Throw(Aim());
}

Vector3 ThrowAttack::Aim() const {
    return PlayerMiddle() + targetOffset - Point(throwFrom).position();
}

void ThrowAttack::Throw(const Vector3& way) {
    Take<FlyingObject>(thrown, [this, way](FlyingObject& object) {
        object.Launch(OnItsSide(Point(throwFrom).position()), way, *this);
    });
}
