#include "game/monsters/skills/MoveSkills.h"

#include "framework/core/space/MaskLayer.h"
#include "framework/kit/EffectPlay.h"
#include "framework/kit/PhysicsTools.h"
#include "game/monsters/Confrontation.h"
#include "game/player/Player.h"

// Running

void MonsterRun::OnInit(ISkillObject& owner) {
    MonsterSkill::OnInit(owner);
    PushAction(New<SkillAction::PredicateAction>(
        owner, [this] { return isStop || IsWithin(0, _stopMoveDistance); }));
}

bool MonsterRun::isReadyRelease() const {
    auto body = monster();
    return body && body->isSeePlayer() && IsAble();
}

void MonsterRun::OnReleaseStart() {
    MonsterSkill::OnReleaseStart();
    isStop = false;
}

void MonsterRun::OnActionUpdate(ISkillAction&, float) {
    Approach(MoveStyle::Run);
}

bool MonsterRun::OnBreak(BreakSkillFlag flag) {
    if (auto body = monster(); body && Has(flag, BreakSkillFlag::WithAnimation))
        body->SwitchMoveStyle(MoveStyle::None);
    return isStop = true;
}

// Dodging

void DodgeSkill::OnInit(ISkillObject& owner) {
    MonsterSkill::OnInit(owner);
    if (auto animator = owner.GetAgentCtrl<AnimatorCtrl>()) animator->AddBlendTree("Dodge", dodgeTime);
    PushAnimation({"Dodge"}, 0);
}

void DodgeSkill::OnReleaseStart() {
    auto body = monster();
    bool stillComing = circling && circling->moveDir() == 0;  // and not yet on its ring
    if (body) _moveToward = Confrontation::GetMoveDir(stillComing, 10, *body);
    MonsterSkill::OnReleaseStart();
}

void DodgeSkill::OnReleaseEnd(bool complete) {
    MonsterSkill::OnReleaseEnd(complete);
    if (auto body = monster()) body->ExitConfrontation();
}

// Leaping

// It doesn't leap through walls.
bool JumpSkill::isWanted() const {
    return IsAble() && IsWithin(minWantedDistance, maxWantedDistance) && monster()->HasWayToPlayer();
}

Vector3 JumpSkill::jumpTarget() const {
    Vector3 to = Player::player->chasePoint();
    return to + (monster()->transform().position() - to).Normalized() * jumpDistance;
}

void JumpSkill::OnInit(ISkillObject& owner) {
    MonsterSkill::OnInit(owner);
    AddAnimations();
}

void JumpSkill::OnReleaseStart() {
    auto body = monster();
    if (!body || !Player::player) return;
    if (body->hasNavmesh()) body->SetNavmeshDefaultStatus(false);
    body->FacePlayer();
    auto animator = body->animatorCtrl();
    float time = animator && !animation.empty() ? animator->GetAnimationDuration(animation[0].animation) : 0;
    lineTrack = New<LineTrack>(body->transform().position(), jumpTarget(), std::max(time, 0.1f));
    lineTrack->offset = XYZOffset{{}, jumpCurve, {}};
    MonsterSkill::OnReleaseStart();
}

void JumpSkill::OnActionUpdate(ISkillAction&, float) {
    auto body = monster();
    if (lineTrack && body) body->transform().position(lineTrack->UpdatePosition(body->GetDelatime()));
}

void JumpSkill::OnActionEnd(ISkillAction&) {
    if (lineTrack) OnLineComplete();
}

void JumpSkill::OnLineComplete() {
    auto body = monster();
    lineTrack = nullptr;
    if (!body || !body->hasNavmesh()) return;
    body->SetNavmeshDefaultStatus(true);
    if (damageCircle)
        body->HurtPlayer(GetDamage(0), damageBounds, Point(damagePoint), false, this);
    else
        body->HurtPlayer(GetDamage(0), damageRadius, Point(damagePoint).position(), this);
    if (!landEffect.empty())
        EffectPlay::Play(landEffect, body->transform().position(), body->transform().eulerAngles());
}

void JumpSkill::OnReleaseEnd(bool complete) {
    lineTrack = nullptr;
    if (auto body = monster(); body && body->hasNavmesh()) body->SetNavmeshDefaultStatus(true);
    MonsterSkill::OnReleaseEnd(complete);
}

// Charging

void ChargeSkill::OnInit(ISkillObject& owner) {
    MonsterSkill::OnInit(owner);
    PushAction(New<SkillAction::PredicateAction>(owner, [this] { return isCompleteCharge; }));
}

void ChargeSkill::OnReleaseStart() {
    MonsterSkill::OnReleaseStart();
    isHurtPlayer = isCompleteCharge = hasObstacle = false;
    FindStopPoint();
}

void ChargeSkill::FindStopPoint() {
    auto body = monster();
    auto& player = Player::player;
    if (!body || !player) return;
    Vector3 from = body->eye ? body->eye->transform().position() : body->targetPoint();
    Vector3 way = player->CenterPostion() - from;
    way.y = 0;
    way = way.Normalized();
    stopPoint = from + way * maxChargeDistance;
    stopPoint.y = body->transform().position().y;
    RaycastHit wall;
    hasObstacle = PhysicsTools::Raycast(from, way, wall, maxChargeDistance, MaskLayer::obstacal);
    if (!hasObstacle) return;
    Vector3 foot = player->chasePoint(), edge;
    stopPoint = {wall.point.x, foot.y, wall.point.z};
    if (!Navigation::IsFree(foot, stopPoint, edge)) stopPoint = edge;
}

void ChargeSkill::OnActionUpdate(ISkillAction&, float) {
    auto body = monster();
    if (!body || isHurtPlayer) return;
    int hit = body->HurtPlayer(GetDamage(0), damageBounds, checkAttackPoint(), false, this);
    if (hit != Hit::Nothing) {
        isHurtPlayer = true;
        Impact(hit);
    }
    ChargeOn();  // also then: the charge is over where its way ends
}

void ChargeSkill::ChargeOn() {
    monster()->MoveTo(MoveStyle::Run, stopPoint, [self = Ref<ChargeSkill>(this)](bool arrived) {
        if (!arrived || !self || self->isCompleteCharge) return;
        if (self->hasObstacle && !self->isHurtPlayer)
            self->Impact(Hit::OnWall);
        else
            self->isCompleteCharge = true;
    });
}

void ChargeSkill::Impact(int hit) {
    auto body = monster();
    if (!body) return;
    const std::string& sound = hit == Hit::OnPlayer ? hitPlayerAudio : hitSomethingAudio;
    if ((hit == Hit::OnPlayer || hit == Hit::OnWall) && !sound.empty())
        body->PlayAudio(sound, 0, MonsterAudioType::Attack);
    if (!OnTriggerAnimation.empty() && hit == Hit::OnWall) {
        body->AddStation(MonsterStation::Vertigo);
        auto recover = [body] {
            if (body) body->RemoveStation(MonsterStation::Vertigo);
        };
        if (!body->PlayAnimation(OnTriggerAnimation, 0, AnimationFlag::None, recover)) recover();
    }
    if (hit != Hit::OnPlayer) isCompleteCharge = true;
}

void ChargeSkill::OnReleaseEnd(bool complete) {
    MonsterSkill::OnReleaseEnd(complete);
    if (complete) EnterAfterStyle(hurtAfter);
}

// Pouncing

void PuYaoMonster::OnInit(ISkillObject& owner) {
    MonsterSkill::OnInit(owner);
    runAction = New<SkillAction::PredicateAction>(owner, [this] { return isOnAttackRange(); });
    PushAction(runAction);
    if (!animation.empty()) PushAnimation(animation[0], 0);
}

void PuYaoMonster::OnReleaseStart() {
    isHurtPlayer = false;
    LookAtPlayer();
}

void PuYaoMonster::OnActionUpdate(ISkillAction& action, float) {
    if (&action == runAction.Get()) Approach(MoveStyle::Run);
}

void PuYaoMonster::OnActionEnter(ISkillAction&) {
    auto body = monster();
    if (!body) return;
    HoldStation();
    body->SetNavmeshDefaultStatus(false);
    auto& place = body->transform();
    tweener = Tweens::Move(place, place.position() + place.forward() * puyaoDistance, puyaoTime)
                  .SetEase(Ease::Linear)
                  .Id(*body);
    OnPu();
}

void PuYaoMonster::OnAnimationCallback(const AnimationEvent& event, int index) {
    auto body = monster();
    if (!body || !IsOwnClip(event)) return;
    auto blow = GetDamage(index);
    OnHurt(index);
    if (body->HurtPlayer(blow, damageBounds, damagePoint(), true, this) != Hit::Nothing) isHurtPlayer = true;
}

void PuYaoMonster::OnReleaseEnd(bool complete) {
    DropStation();
    if (tweener) tweener->Kill();
    if (auto body = monster()) body->SetNavmeshDefaultStatus(true);
    if (complete) EnterAfterStyle(isHurtPlayer ? hurtAfter : NothurtAfter);
}
