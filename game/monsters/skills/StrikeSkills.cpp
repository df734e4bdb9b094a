#include "game/monsters/skills/StrikeSkills.h"

#include "engine/time/Time.h"
#include "framework/kit/EffectPlay.h"
#include "game/flow/BattleController.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/monsters/skills/SkillGroup.h"
#include "game/player/Player.h"

const Bounds& StrikeSkill::BoundsOf(int blow) const {
    if (blow >= 2 && thirdBounds) return *thirdBounds;
    return blow >= 1 && secondBounds ? *secondBounds : damageBounds;
}

void StrikeSkill::OnInit(ISkillObject& owner) {
    MonsterSkill::OnInit(owner);
    AddAnimations();
}

void StrikeSkill::OnAnimationCallback(const AnimationEvent& event, int index) {
    if (IsOwnClip(event)) Strike(index);
}

void StrikeSkill::Raise() {
    isHurtPlayer = false;
    isRaised = follows = true;
    outwards = 0;
    LookAtPlayer();
}

// A small gong, and eyes that flare: whoever heeds them has time to get away.
void StrikeSkill::Announce() {
    auto body = monster();
    isAnnounced = body && body->isBeforeHisEyes();
    if (!isHeavy || !isAnnounced) return;
    if (auto all = BattleController::GetCtrl<MonsterCtrl>()) all->heavyBlowAt = Time::sinceStart();
    body->PlayAudio("Small_gong", -1, audioOfWarnings);
    if (body->eye) EffectPlay::Play("Eyes_flare", Ref<Transform>(body->eye->transform()));
}

// Who knows only the one blow isn't held to it.
bool StrikeSkill::isFair() const {
    constexpr double apart = 4;
    auto body = monster();
    auto all = BattleController::GetCtrl<MonsterCtrl>();
    bool hasOthers = skillGroup && skillGroup->skills.size() > 1;
    if (!isHeavy || !hasOthers || !body || !all) return true;
    return body->isBeforeHisEyes() && Time::sinceStart() > all->heavyBlowAt + apart;
}

// Whoever knows only his heavy blow strikes a turned back with less of it.
PlayerDamage StrikeSkill::GetDamage(int index) const {
    constexpr float unseenK = 0.6f;
    auto blow = MonsterSkill::GetDamage(index);
    blow.isHeavy = isHeavy && isAnnounced;
    if (isHeavy && !isAnnounced) blow.damage *= unseenK;
    return blow;
}

// Behind a pillar or a wall's end its blow would miss: it steps to where the way is open, and a little back,
// as it may lean against that.
void StrikeSkill::StepOut() {
    constexpr float speed = 2, aside = 0.8f, back = 0.2f;  // metres a second; metres
    auto body = monster();
    if (!body || !body->isOnMesh() || body->editorData.notNav) return;
    Vector3 from = body->transform().position(), to = PlayerPoint(), edge;
    if (Monster::IsOpenToBlows(from, to)) return;
    Vector3 ahead = Flat(to - from).Normalized(), right{ahead.z, 0, -ahead.x};
    auto isFree = [&](const Vector3& way) {
        return Navigation::IsFree(from, from + way, edge, body->navmesh().areaMask);
    };
    auto leadsOut = [&](float side) {
        Vector3 way = right * side * aside - ahead * back;
        return isFree(way) && Monster::IsOpenToBlows(from + way, to);
    };
    if (outwards == 0) outwards = leadsOut(1) ? 1 : leadsOut(-1) ? -1 : 0;
    Vector3 step = (right * outwards * aside - ahead * back).Normalized() * speed * body->GetDelatime();
    if (outwards != 0 && isFree(step)) body->FlashToPoint(from + step);
}

void StrikeSkill::OnActionUpdate(ISkillAction&, float) {
    if (!isRaised) return;
    float reach = stopMoveDistance() - 0.15f;
    follows = follows && Player::player && !Player::player->ContainStation(PlayerStation::Dodge);
    if (!follows) return KeepDistance(reach);
    KeepDistance(reach, reach);
    StepOut();
    LookAtPlayer();  // as fast as it turns
}

void StrikeSkill::Strike(int blow) {
    auto body = monster();
    if (!body || !body->canStrikePlayer()) return;
    isRaised = false;
    SetProps(SkillMoment::Blow);
    for (auto& shown : blowEffects)
        if (shown.blow < 0 || shown.blow == blow)
            EffectPlay::Play(shown.effect, Point(shown.point).position(), body->transform().eulerAngles());
    auto& from = Point(damagePoint);
    int struck = isRadiusDamage
                     ? body->HurtPlayer(GetDamage(blow), damageRadius, from.position(), this)
                     : body->HurtPlayer(GetDamage(blow), BoundsOf(blow), from, setDamagePoint, this);
    if (struck != Hit::Nothing) isHurtPlayer = true;
}

void StrikeSkill::OnReleaseEnd(bool complete) {
    MonsterSkill::OnReleaseEnd(complete);
    if (complete) EnterAfterStyle(isHurtPlayer ? hurtAfter : NothurtAfter);
}

void MeleeAttack::OnReleaseStart() {
    Raise();
    if (animation.empty()) return Strike(0);
    MonsterSkill::OnReleaseStart();
    Announce();
}

void MeleeAttack::UpdateTry() {
    auto body = monster();
    if (!body || !body->target()) return;
    Approach(MoveStyle::Walk, [self = Ref<MeleeAttack>(this)](bool arrived) {
        auto body = self ? self->monster() : Ref<AttackMonster>();
        if (arrived && body && body->ContainStation(MonsterStation::IsSeePlayHide) && Player::player)
            Player::player->OnHurt(self->GetDamage(0));
    });
}

void RunMeleeAttack::OnInit(ISkillObject& owner) {
    runAction = New<SkillAction::PredicateAction>(owner, [this] {
        auto body = monster();
        return isOnAttackRange() && body && body->isItsTurn();
    });
    PushAction(runAction);
    StrikeSkill::OnInit(owner);
}

bool RunMeleeAttack::isReadyRelease() const {
    auto body = monster();
    return isWanted() && body && body->isSeePlayer();
}

void RunMeleeAttack::OnReleaseStart() {
    Raise();
}

void RunMeleeAttack::OnActionEnter(ISkillAction&) {
    HoldStation();
    PlayAudio(SkillAudioEvent::Start);
    Announce();
}

void RunMeleeAttack::OnActionUpdate(ISkillAction& action, float percent) {
    if (&action == runAction.Get())
        Approach(MoveStyle::Run);
    else
        StrikeSkill::OnActionUpdate(action, percent);
}
