#include "game/monsters/skills/RemoteAttack.h"

#include "game/player/Player.h"

void RemoteAttack::OnInit(ISkillObject& owner) {
    MonsterSkill::OnInit(owner);
    AddAnimations();
}

bool RemoteAttack::CanSend() const {
    auto body = monster();
    return body && body->canStrikePlayer();
}

// Above its own head, where a wall stands on that side.
Vector3 RemoteAttack::Around(const Vector3& from, const Vector3& to) const {
    Vector3 here = monster()->transform().position(), aside = RandomHelper::RandomVector3(from, to);
    bool isApart = Monster::IsWallBetween(here, here + Flat(aside));
    return here + (isApart ? Vector3{0, aside.y, 0} : aside);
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
    if (isAim && body && !body->isFrozen()) FacePlayer();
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
        object.Launch(Point(throwFrom).position(), way, *this);
    });
}
