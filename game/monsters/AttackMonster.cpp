#include "game/monsters/AttackMonster.h"

#include <algorithm>
#include <cmath>

#include "engine/time/Time.h"
#include "framework/core/events/Announce.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/objects/Tools.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/space/MaskLayer.h"
#include "game/flow/BattleController.h"
#include "game/monsters/Confrontation.h"
#include "game/monsters/FaceRoomCtrl.h"
#include "game/monsters/MonsterBehaviors.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/monsters/SenseCtrl.h"
#include "game/monsters/TakedownCtrl.h"
#include "game/monsters/skills/TransfromPassive.h"
#include "game/monsters/status/Buffs.h"
#include "game/player/Player.h"

using Flag = MonsterStation;

void AttackMonster::OnCreated() {
    Monster::OnCreated();
    auto& object = sceneObject();
    auto find = [&](const char* path) { return Ref<Transform>(transform().Find(path)); };
    if (monsterParts.empty()) monsterParts = object.GetComponentsInChildren<MonsterPart>(true);
    if (!_assPoint) _assPoint = find("Puppet/Body/AssPoint");
    if (!_excPoint) _excPoint = find("Puppet/Body/ExcPoint");
    if (!fire)
        if (auto flames = find("Puppet/Fire")) fire = flames->sceneObject();
    if (!ragdoll) ragdoll = object.GetComponentInChildren<Ragdoll>(true);
    for (auto& part : monsterParts) part->EditorInit(this);
    if (!centerPoint) GameDebug::LogError("cetenrPoint==null ", object.name);
}

void AttackMonster::AddCtrl() {
    ctrlList.Add<AnimatorCtrl>(*this);
    if (!editorData.notNav) ctrlList.Add<NavMoveCtrl>(*this);
    ctrlList.Add<SkillCtrl>(*this);
    ctrlList.Add<SimpleBehaviorCtrl>(*this);
    ctrlList.Add<ParalysisCtrl>(*this);
    ctrlList.Add<RipCtrl>(*this);
    ctrlList.Add<FreezeCtrl>(*this);
    ctrlList.Add<ElectricCtrl>(*this);
    ctrlList.Add<FireCtrl>(*this);
    ctrlList.Add<BuffCtrl>(*this);
    senses = ctrlList.Add<SenseCtrl>(*this);
    takedowns = ctrlList.Add<TakedownCtrl>(*this);
    room = ctrlList.Add<FaceRoomCtrl>(*this);
    EventCenter::Register(Events::PlayerHide, {senses.Get(), &SenseCtrl::OnPlayerHide});
}

void AttackMonster::BackToBornState() {
    bool wasDead = !isAlive();
    Monster::BackToBornState();
    if (wasDead) Whole();
    ClearBuffs();
    ClearBuffState();
    if (auto stagger = GetAgentCtrl<ParalysisCtrl>()) stagger->ClearPara();
    if (senses) senses->Forget();
    for (auto& skill : skillCtrl()->allSkill())
        if (auto acts = skill.As<TransfromPassive>()) acts->BeginAnew();
}

void AttackMonster::Idle(int type) {
    Monster::Idle(type);
    if (type != 1 && type != 2) return;
    if (PlayAnimation(type == 1 ? "Idleborn" : "GuiBai"))
        idleStatus(type == 1 ? MonsterIdleStatus::Sleep : MonsterIdleStatus::MoBai);
}

// Each frame

bool AttackMonster::OnUpdate() {
    if (!Monster::OnUpdate() || !isAlive()) return false;
    takedowns->Look();  // also during a scene, or that could begin again as soon as it ends
    if (ContainStation(Flag::TimeLine)) return true;
    Strafe();
    senses->CallOthers();
    StepBackOnGround();
    senses->Perceive();
    FinishWhatItIsAbout();
    auto skills = skillCtrl();
    bool waits = behavior<::Chase>() && isSeePlayer() && !isParalysis() && !skills->isBusy() &&
                 !skills->readyRelease();
    waitedForStrike = waits ? waitedForStrike + GetDelatime() : 0;
    if (waits && !ContainStation(Flag::Born)) AwaitStrike(waitedForStrike);
    return true;
}

// Whom it missed has a moment to answer. Then it doesn't stand there like a post.
void AttackMonster::AwaitStrike(float waited) {
    constexpr float moment = 1.2f;
    if (waited < moment) return;
    auto circling = New<Confrontation>();
    circling->onlyWaits = true;
    SwitchBehaviorTree(circling);
}

void AttackMonster::OnAfterFrame() {
    if (room) room->Keep();
}

// Legs and hips turn into the way it goes.
void AttackMonster::Strafe() {
    auto nav = navMoveCtrl();
    if (!nav) return;
    Vector3 way = nav->moveDirection();
    float x = way.z < 0 ? float((way.x > 0) - (way.x < 0)) : way.x;
    float wanted = std::abs(way.x) > std::sin(rotateToMove() * pi / 180) ? x : 0;
    Animator& body = animator();
    body.SetFloat("moveDir", SmoothDamp(body.GetFloat("moveDir"), wanted, moveDirLerp, 0.1f, GetDelatime()));
}

// The hunt

float AttackMonster::seePlayerFightTime() const {
    bool near = eye && Player::player && eye->ContainPoint(0, Player::player->chasePoint());
    float later = Player::player ? Player::player->AlarmTimeAdd() : 0;
    return (near ? data().alertTime1 : data().alertTime2) + later;
}
bool AttackMonster::isSeePlayer() const {
    return Monster::isSeePlayer() && !senses->isSpectator();
}
bool AttackMonster::canHear() const {
    return Monster::canHear() && !senses->isSpectator();
}
void AttackMonster::OnHearTarget(const Vector3& point, const Args& args) {
    senses->OnHearTarget(point, args);
}

bool AttackMonster::SwitchFightState(FightState state, bool alarmed) {
    senses->Expect(state);
    if (state == FightState::Normal) StopCheck();
    if (!Monster::SwitchFightState(state, alarmed)) return false;
    if (state != FightState::Fight) GetAgentCtrl<ParalysisCtrl>()->ClearPara();
    return true;
}

void AttackMonster::Chase(bool alarmed, MoveCall success) {
    if (!isAlive()) return;
    WakeUpFromSleep([self = Ref<AttackMonster>(this), alarmed, success = std::move(success)] {
        if (!self || !self->isAlive()) return;
        if (self->RemoveStation(Flag::Alarm) || self->StopCheck()) self->BreakAction();
        if (!self->SwitchFightState(FightState::Fight, alarmed)) return;
        self->PlayBornAnimation([self, success] {
            if (self && self->isAlive()) self->OnChase(success);
        });
    });
}

void AttackMonster::PlayBornAnimation(CompleteCall callback) {
    if (!AddStation(Flag::Born)) return;
    auto over = [self = Ref<AttackMonster>(this), callback] {
        if (self) self->RemoveStation(Flag::Born);
        if (callback) callback();
    };
    // Who stands there already isn't let down any more.
    bool comesOn = editorData.creator && editorData.creator->comesOn;
    if (!comesOn || !PlayAnimation("Born", 0, AnimationFlag::None, over)) return over();
    if (Player::player) LookAtPoint(Player::player->chasePoint());
}

void AttackMonster::OnChase(const MoveCall& success) {
    senses->Hunt();
    for (auto flag : {Flag::Paraller, Flag::ResetToBorn, Flag::CheckLook}) {
        if (flag == Flag::CheckLook) StopCheck();
        RemoveStation(flag);
    }
    StopWait(true);
    SwitchBehaviorTree(New<::Chase>());
    if (success) success(true);
}

void AttackMonster::LosePlayer() {
    if (fightState() != FightState::Fight || ContainStation(Flag::Attack) ||
        !SwitchFightState(FightState::Alert, true))
        return;
    skillCtrl()->BreakSkill(BreakSkillFlag::None);
    senses->Lose();
    SwitchBehaviorTree(New<CheckTarget>(senses->memeryPosition));
    RemoveStation(Flag::IsSeePlayHide);
}

// A step aside is finished first.
Method AttackMonster::ExitConfrontation() {
    std::function<bool()> stands = [this] { return !activeSkill<IConfrontationSkill>(); };
    if (!stands()) co_await Routines::Until(*this, stands);
    if (isFighting() && behavior<Confrontation>()) SwitchBehaviorTree(New<::Chase>());
}

void AttackMonster::StopAttack() {
    if (!isAlive()) return;
    BreakAction();
    if (!ContainStation(Flag::ResetToBorn)) ResetToBorn(false);
}

void AttackMonster::AimMonster() {
    auto skills = skillCtrl();
    if (!behavior<Confrontation>() || !skills || skills->isBusy()) return;
    for (auto& skill : std::vector(skills->allSkill()))
        if (auto dodge = skill.As<IConfrontationSkill>(); dodge && dodge->isReadyRelease()) {
            skills->TryRelease(Ref<IActiveSkill>(dodge.Get()));
            return;
        }
}

bool AttackMonster::canReleaseSkill() const {
    if (!Monster::canReleaseSkill()) return false;
    auto skills = skillCtrl();
    auto next = skills && skills->readyRelease() ? skills->readyRelease().As<IMonsterActiveSkill>() : nullptr;
    return !next || next->isRunUp() || isItsTurn();
}

bool AttackMonster::AddStation(Flag flags) {
    if (!Monster::AddStation(flags)) return false;
    if (Has(flags, Flag::Attack)) raisedAt = Time::sinceStart();
    return true;
}

bool AttackMonster::isBeforeHisEyes() const {
    return Player::player && Player::player->AsideOfLook(transform().position()) < 50;
}

// Blows come one after the other, so that each can be seen and dodged; those from where the player doesn't
// look wait until nobody else strikes. Whom a blow reached has a breath to answer before the next one begins.
bool AttackMonster::isItsTurn() const {
    constexpr double apart = 1.1, breath = 2.2;
    auto ctrl = BattleController::GetCtrl<MonsterCtrl>();
    if (!ctrl || !Player::player) return true;
    bool isSeen = isBeforeHisEyes();
    auto all = ctrl->fighters();
    return std::none_of(all.begin(), all.end(), [&](auto& other) {
        double now = Time::sinceStart();
        return other.Get() != this &&
               (now < other->landedAt + breath ||
                (other->ContainStation(Flag::Attack) && (!isSeen || now < other->raisedAt + apart)));
    });
}

// Strikes

bool AttackMonster::canStrikePlayer() const {
    return isAlive() && Player::player && Player::player->IsAlive();
}

int AttackMonster::HurtPlayer(const PlayerDamage& damage, const Vector3& from) {
    if (!canStrikePlayer() || Player::player->PlayerParts.empty()) return Hit::OnPlayer;
    Vector3 feet = Player::player->chasePoint();
    if (IsWallBetween({from.x, feet.y, from.z}, feet, eyeLevel)) return Hit::Nothing;
    Player::player->PlayerParts.front()->OnHurt(damage);
    return Hit::OnPlayer;
}

int AttackMonster::HurtPlayer(const PlayerDamage& damage, const Bounds& box, Transform& at, bool resetPos,
                              const Ref<IMonsterActiveSkill>& skill) {
    if (resetPos) at.localPosition({at.localPosition().x, at.localPosition().y, box.size.z / 2});
    auto reaches = [&](const Vector3& point) {
        return Tools::ContainRotateBounds(box, at, point) && HasWayTo(point);
    };
    return Strike(damage, reaches, skill);
}

int AttackMonster::HurtPlayer(const PlayerDamage& damage, float raduis, const Vector3& at,
                              const Ref<IMonsterActiveSkill>& skill) {
    auto reaches = [&](const Vector3& point) { return (point - at).Length() <= raduis && HasWayTo(point); };
    return Strike(damage, reaches, skill);
}

// What has left its hands strikes from where it is; a miss on its way is no missed blow.
int AttackMonster::HurtPlayer(const PlayerDamage& damage, const Bounds& box, const Transform& thrown) {
    auto reaches = [&](const Vector3& point) {
        RaycastHit wall;
        Vector3 from = thrown.position(), way = point - from;
        return Tools::ContainRotateBounds(box, thrown, point) &&
               !Physics::Raycast({from, way.Normalized()}, way.Length(), wall, MaskLayer::obstacal,
                                 Triggers::Pass);
    };
    return Strike(damage, reaches, {});
}

bool AttackMonster::HasWayTo(const Vector3& playerPart) const {
    return !IsWallBetween(transform().position(), playerPart - Player::player->characterController->center);
}

// Decoys, the latest first, take it before the body.
int AttackMonster::Strike(const PlayerDamage& damage, const std::function<bool(const Vector3&)>& reaches,
                          const Ref<IMonsterActiveSkill>& skill) {
    if (!canStrikePlayer()) return Hit::OnPlayer;
    auto parts = Player::player->PlayerParts;
    for (size_t i = parts.size(); i-- > 0;) {
        if (!parts[i] || !reaches(parts[i]->CheckPositon())) continue;
        parts[i]->OnHurt(damage);
        landedAt = Time::sinceStart();
        if (i == 1) break;  // the first decoy
        return int(i);
    }
    ReduceTili(skill);
    return Hit::Nothing;
}

void AttackMonster::ReduceTili(const Ref<IMonsterActiveSkill>& skill) {
    if (skill) tili = std::max(0.0f, tili - skill->strengthConsume());
}

// Hurts

Damage& AttackMonster::OnHurt(const Ref<ITarget>& part, Damage& damage) {
    if (!canHurt()) return damage;
    if (!CanDead(damage)) {
        if (!ContainStation(Flag::Born)) Chase(false);
        if (!ContainStation(Flag::Dodge)) ExitConfrontation();
    }
    if (damage.damage > 0) {
        Flash();
        Flinch(damage.dir);
    }
    return Monster::OnHurt(part, damage);
}

void AttackMonster::Wound(const Ref<ITarget>& part, const Damage& damage) {
    Ref<AttackMonster> self(this);
    Announce(Events::PreDamageMonster, self);
    Monster::Wound(part, damage);
    Announce(Events::OnMonsterDamage, self, part.As<MonsterPart>(), damage);
}

// A blow shows in the frame in which it lands, whatever else it does.
void AttackMonster::Flash() {
    static constexpr float bright = 0.4f;
    SetSkin("flash", bright);
    Tweens::Start(0.16f, [this](float part, bool) { SetSkin("flash", bright * (1 - part)); }).With(*this);
}

void AttackMonster::BendAlong(const Vector3& way) {
    Vector3 own = Flat(transform().InverseTransformDirection(way)).Normalized();
    animator().SetFloat("HitFoward", own.z);
    animator().SetFloat("HitLeft", own.x);
}

// It gives way a little to each blow, without being stopped by it.
void AttackMonster::Flinch(const Vector3& way) {
    constexpr int hits = 1;  // the layer of staggers
    constexpr float most = 0.45f;
    auto ctrl = animatorCtrl();
    auto isFree = [ctrl] { return ctrl && ctrl->layer().size() > hits && !ctrl->layer()[hits]->isPlaying(); };
    if (!isFree() || way.Length() == 0) return;
    BendAlong(way);
    if (!animator().Play("Hit", hits)) return;
    if (flinch) flinch->Kill();
    flinch = Tweens::Start(0.4f, [this, isFree](float part, bool) {
                 if (isFree()) animator().layerWeight(hits, most * (1 - part * part));
             }).With(*this);
}

void AttackMonster::OnHurt(Damage damage) {
    auto body = FindPart(MonsterPartType::Body);
    if (!body) return;
    damage.hitPoint = body->transform().position();
    body->OnHurt(Player::player, damage);
}

Ref<MonsterPart> AttackMonster::FindPart(MonsterPartType type) const {
    for (auto& part : monsterParts)
        if (part && part->partType() == type) return part;
    return {};
}
Ref<SceneObject> AttackMonster::GetPartSkin(MonsterPartType type) const {
    for (auto& skin : skinRender)
        if (skin.type == type) return skin.skinRender;
    return {};
}

void AttackMonster::ForEachSkinMaterial(const std::function<void(MeshRenderer&)>& callback) const {
    if (auto* puppet = transform().Find("Puppet"))
        for (auto& skin : puppet->sceneObject().GetComponentsInChildren<MeshRenderer>(true)) callback(*skin);
}
void AttackMonster::SetSkin(const std::string& value, float number) const {
    ForEachSkinMaterial([&](MeshRenderer& skin) { skin.Value(value, number); });
}

// States

// Nothing builds up in who sleeps, gets up or is in the middle of these.
bool AttackMonster::canBuildUp(Flag unless) const {
    return canHurt() && idleStatus() != MonsterIdleStatus::Sleep && !AnyStation(Flag::WakeUp | unless);
}
bool AttackMonster::canAddRip() const {
    return canBuildUp(Flag::Born | Flag::Rip) && _canAddRip && !isFrozen();
}
bool AttackMonster::canAddElect() const {
    return canBuildUp(Flag::Born) && !ContainBuff<ElecticBuff>();
}
bool AttackMonster::canAddFire() const {
    return canBuildUp(Flag::Born) && !ContainBuff<FireBuff>();
}
bool AttackMonster::canAddFreeze() const {
    return canBuildUp(Flag::Born | Flag::Rip | Flag::Vertigo) && !isFrozen();
}

// With one artifact two states at once are more than it bears.
void AttackMonster::OnBuffAdded() {
    auto buffs = buffCtrl();
    if (!Player::player || !Player::player->faqiCtrl->faqiDebuffKill || buffs->buffList().size() <= 1) return;
    auto guard = GetAgentCtrl<RipCtrl>();
    if (guard) guard->OnValueFull({});
    buffs->ClearBuff();
    if (guard) guard->ClearValue();
}

void AttackMonster::ClearBuffState() {
    auto clear = [](const Ref<StateCtrl>& gauge) {
        if (gauge) gauge->ClearValue();
    };
    clear(GetAgentCtrl<RipCtrl>());
    clear(GetAgentCtrl<FreezeCtrl>());
    clear(GetAgentCtrl<ElectricCtrl>());
    clear(GetAgentCtrl<FireCtrl>());
}

// Silent kills and executions

bool AttackMonster::canAss() const {
    return takedowns && takedowns->canAss;
}
bool AttackMonster::canExc() const {
    return takedowns && takedowns->canExc;
}
bool AttackMonster::Ass(const Damage& damage) {
    return takedowns->Ass(damage);
}
void AttackMonster::AssEnd(const Damage& damage, int type) {
    takedowns->AssEnd(damage, type);
}
bool AttackMonster::Exc(const Damage& damage) {
    return takedowns->Exc(damage);
}
void AttackMonster::ExcEnd(const Damage& damage) {
    takedowns->ExcEnd(damage);
}

void AttackMonster::WakeUp(int layer, CompleteCall callback) {
    auto stands = [self = Ref<AttackMonster>(this), callback] {
        if (!self) return;
        self->RemoveStation(Flag::WakeUp);
        if (callback) callback();
    };
    if (!isAlive()) return stands();
    // A state belongs to the layer on which it was played first, so this one has a twin on the second.
    bool plays = (layer == 1 && PlayAnimation("ExcNoDead1", 1, AnimationFlag::None, stands)) ||
                 PlayAnimation("ExcNoDead", layer, AnimationFlag::None, stands);
    if (!plays) return stands();
    AddStation(Flag::WakeUp);
}

// What its controllers ask

Vector3 AttackMonster::faceDirection() const {
    auto circling = behavior<Confrontation>();
    return circling ? circling->faceDirection() : Monster::faceDirection();
}
float AttackMonster::stopMoveDistance() const {
    return behavior<Confrontation>() ? 0.1f : Monster::stopMoveDistance();
}
float AttackMonster::moveSpeed() const {
    if (canNotMove() || !currentLevel()) return 0;
    if (auto dodge = activeSkill<IConfrontationSkill>()) return dodge->dodgeSpeed();
    if (behavior<Confrontation>()) return currentLevel()->attribute.moveSpeed * data().standMoveK;
    return Monster::moveSpeed();
}

// What goes on from another puppet's last pose, or begins above the stage.
static bool BeginsAtOnce(const std::string& animation) {
    return animation == "AssDead" || animation == "ExcDead" || animation == "AssNoDead" ||
           animation == "ExcNoDead" || animation == "TransformBack" || animation == "Born";
}
float AttackMonster::GetTranslateTime(const std::string& name) const {
    return BeginsAtOnce(name) ? 0 : Monster::GetTranslateTime(name);
}
float AttackMonster::GetLayerFadeTime(int type, const std::string& name) const {
    return BeginsAtOnce(name) ? 0 : Monster::GetLayerFadeTime(type, name);
}
