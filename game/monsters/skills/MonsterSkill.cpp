#include "game/monsters/skills/MonsterSkill.h"

#include <algorithm>

#include "framework/core/objects/Tools.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/values/ExtendUtil.h"
#include "game/data/DataMgr.h"
#include "game/monsters/Confrontation.h"
#include "game/monsters/FaceRoomCtrl.h"
#include "game/monsters/skills/SkillGroup.h"
#include "game/player/Player.h"

// Every skill

Ref<AttackMonster> MonsterSkillBase::monster() const {
    return owner.As<AttackMonster>();
}

void MonsterSkillBase::OnInit(ISkillObject& owner) {
    if (!dbData) dbData = DataMgr::Instance().GetSqlService<MonsterSkillData>().WhereID(dbId);
    if (!dbData) return GameDebug::LogError(ExtendUtil::Format("{0}技能数据ID无法找到{1}", {name(), dbId}));
    if (dbData->cd != 0) cd(New<SkillAction::TimeAction>(dbData->cd, owner));
    factors = ExtendUtil::ToFloatArray(dbData->damage, '_');
}

void MonsterSkillBase::AddAnimations(int layer, AnimationFlag flag) {
    for (auto& one : animation) PushAnimation(one, layer, flag);
}

void MonsterSkillBase::PushAnimation(const SkillAnimation& one, int layer, AnimationFlag flag) {
    auto action = New<SkillAction::AnimationAction>(one.animation, layer, owner, flag);
    action->speed = one.speed;
    PushAction(action);
}

bool MonsterSkillBase::IsOwnClip(const AnimationEvent& event) const {
    return std::any_of(animation.begin(), animation.end(),
                       [&](auto& one) { return one.animation == event.clip; });
}

Transform& MonsterSkillBase::Point(int index) const {
    auto body = monster();
    if (index >= 0) return body->GetPoint(index);
    return body->centerPoint ? *body->centerPoint : body->transform();
}

Vector3 MonsterSkillBase::PlayerPoint() {
    return Player::player ? Player::player->chasePoint() : Vector3{};
}
Vector3 MonsterSkillBase::PlayerMiddle() {
    return Player::player ? Player::player->CenterPostion() : Vector3{};
}

PlayerDamage MonsterSkillBase::GetDamage(int index) const {
    PlayerDamage blow;
    auto body = monster();
    if (!body || !dbData || factors.empty()) return blow;
    blow.monster = body;
    blow.damage = body->data().att * Tools::TryGet(factors, index);
    blow.attackType = dbData->iconHurt;
    blow.excuteAnim = dbData->excuteAnim == 1;
    blow.outAnim = dbData->outAnim == 1;
    blow.skill = name();
    return blow;
}

void MonsterSkillBase::SetProps(SkillMoment moment) {
    auto body = monster();
    for (auto& prop : props) {
        auto* part = body ? body->transform().Find(prop.part) : nullptr;
        bool on = moment == SkillMoment::Start  ? prop.span != SkillSpan::FromBlow
                  : moment == SkillMoment::Blow ? prop.span != SkillSpan::UntilBlow
                                                : false;
        if (part) part->sceneObject().SetActive(on != prop.gone);
    }
}

void MonsterSkillBase::HoldStation() {
    if (auto body = monster()) body->AddStation(addStation);
}

void MonsterSkillBase::DropStation() {
    auto body = monster();
    if (auto held = body ? body->station() & addStation : MonsterStation{}; held != MonsterStation{})
        body->RemoveStation(held);
}

void MonsterSkillBase::OnReleaseStart() {
    HoldStation();
    SetProps(SkillMoment::Start);
    PlayAudio(SkillAudioEvent::Start);
}

void MonsterSkillBase::OnReleaseEnd(bool complete) {
    DropStation();
    SetProps(SkillMoment::End);
    if (!complete) return;
    PlayAudio(SkillAudioEvent::Complete);
    StopAudio(SkillAudioEvent::Start);
}

bool MonsterSkillBase::OnBreak(BreakSkillFlag) {
    PlayAudio(SkillAudioEvent::Break);
    return true;
}

static SkillAudioInfo* Find(std::vector<SkillAudioInfo>& audio, SkillAudioEvent type) {
    auto found = std::find_if(audio.begin(), audio.end(), [&](auto& one) { return one.type == type; });
    return found == audio.end() || found->audio.empty() ? nullptr : &*found;
}

void MonsterSkillBase::PlayAudio(SkillAudioEvent type) {
    auto body = monster();
    if (auto* sound = Find(audio, type); sound && body)
        sound->proxy = body->PlayAudio(sound->audio, 0, sound->part);
}

void MonsterSkillBase::StopAudio(SkillAudioEvent type) {
    auto* sound = Find(audio, type);
    if (sound && sound->proxy && sound->proxy->GetCurPlayName() == sound->audio) sound->proxy->Stop(false);
}

void MonsterSkillBase::TryClearCd() {
    if (cd() && dbData && station() == SkillStation::CD && RandomHelper::RandomValue(dbData->Pmostercd0))
        EnterReady();
}

// Those that it chooses

void MonsterSkill::OnInit(ISkillObject& owner) {
    MonsterSkillBase::OnInit(owner);
    auto body = monster();
    if (!body) return;
    body->onAnimationCallback.Add({this, &MonsterSkill::HearClip});
    if (group == -1) return;
    skillGroup = SkillGroup::GetGroup(*body, group);
    skillGroup->AddSKill(*this, randomWeight());
}

void MonsterSkill::OnDispose() {
    if (auto body = monster()) body->onAnimationCallback.Remove({this, &MonsterSkill::HearClip});
}

void MonsterSkill::HearClip(const AnimationEvent& event, int index) {
    if (!runningAction()) return;
    hasStruck |= IsOwnClip(event);
    OnAnimationCallback(event, index);
}

bool MonsterSkill::drawsBack() const {
    return runningAction() && !isRunUp() && !hasStruck && Has(addStation, MonsterStation::Attack);
}

bool MonsterSkill::isInCd() const {
    return station() == SkillStation::CD || (skillGroup && skillGroup->isInCd());
}

bool MonsterSkill::isSkillGroup() const {
    return !skillGroup || skillGroup->IsSelect(*this);
}

bool MonsterSkill::isReadyRelease() const {
    auto body = monster();
    return isOnAttackRange() && body && body->isSeePlayer() && IsAble();
}

bool MonsterSkill::IsWithin(float nearest, float farthest) const {
    auto body = monster();
    return body && body->toPlayerDistance() >= nearest && body->toPlayerDistance() <= farthest;
}

// Who struck in vain, over something or from up the steps, would do so for ever.
bool MonsterSkill::Reaches(float nearest, float farthest) const {
    return IsWithin(nearest, farthest) &&
           Monster::IsOpenToBlows(monster()->transform().position(), PlayerPoint());
}

void MonsterSkill::Approach(MoveStyle style, std::function<void(bool)> callback) {
    auto body = monster();
    if (!body || !Player::player) return;
    // Who is near enough and only waits for its turn comes no nearer.
    bool waits = isOnAttackRange() && isReadyRelease() && !body->isItsTurn() &&
                 !body->ContainStation(MonsterStation::IsSeePlayHide);
    body->MoveTo(style, waits ? body->transform().position() : PlayerPoint(), std::move(callback));
}

void MonsterSkill::LookAtPlayer() {
    if (auto body = monster(); body && Player::player) body->LookAtPoint(Player::player->chasePoint());
}

// Who stands too near doesn't see what comes at him: while it raises its arms, it makes room for them.
// Whoever is too far away is followed.
void MonsterSkill::KeepDistance(float nearest, float farthest) {
    constexpr float speed = 2;
    auto body = monster();
    if (!body || !body->isOnMesh() || body->editorData.notNav || !Player::player) return;
    Vector3 from = body->transform().position(), way = from - PlayerPoint(), edge;
    way.y = 0;
    bool faces = Vector3::Dot(body->transform().forward(), way) < 0;
    if (!faces) return;
    float step = speed * body->GetDelatime();
    float away = way.Length();
    if (body->room->standsFirm()) nearest = std::min(nearest, away);
    float wanted = std::clamp(away, nearest, farthest);
    Vector3 to = from + way.Normalized() * std::clamp(wanted - away, -step, step);
    // It doesn't back up steps either, or behind something, from where its blow would miss.
    if (Navigation::IsFree(from, to, edge, body->navmesh().areaMask) &&
        (wanted <= away || Monster::IsOpenToBlows(to, PlayerPoint())))
        body->FlashToPoint(to);
}

void MonsterSkill::UpdateTry() {
    auto body = monster();
    if (!body || !body->target()) return;
    if (station() == SkillStation::Ready)
        Approach(MoveStyle::Walk);
    else
        body->LogFormat("技能状态{0}的状态为{1}", {name(), EnumName(station())});
}

void MonsterSkill::OnReleaseEnd(bool complete) {
    MonsterSkillBase::OnReleaseEnd(complete);
    auto body = monster();
    if (!body || !body->isAlive() || body->tili > 0) return;
    body->Roar();
    body->tili = body->data().MonsterStrength;
}

void MonsterSkill::EnterAfterStyle(AfterAttackStyle style) {
    auto body = monster();
    if (style == AfterAttackStyle::None || !body || !body->isAlive()) return;
    if (style == AfterAttackStyle::Roar)
        body->Roar();
    else
        body->SwitchBehaviorTree(New<Confrontation>());
    body->tili = body->data().MonsterStrength;
}

// Those that happen to it

bool MonsterPassiveSkill::isReadyRelease() const {
    auto body = monster();
    return MonsterSkillBase::isReadyRelease() && body && body->isFighting();
}
