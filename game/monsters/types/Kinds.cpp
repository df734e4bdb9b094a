#include "game/monsters/types/Kinds.h"

#include <algorithm>

#include "game/monsters/MonsterBehaviors.h"
#include "game/monsters/MonsterCreator.h"
#include "game/monsters/skills/KindSkills.h"
#include "game/monsters/status/StateLook.h"

namespace MT {

float QingBody::moveSpeed() const {
    auto skill = activeSkill<ISpeedUp>();
    return AttackMonster::moveSpeed() * (skill ? skill->speedUp() : 1);
}

// The teapot

void WalkTeapot::SwitchSuipian(bool whole) {
    for (auto& part : zhengti)
        if (part) part->SetActive(whole);
    if (ob) ob->SetActive(!whole);
}

void WalkTeapot::ShowLimbs(bool shown) {
    for (auto& part : monsterParts)
        if (part->partType() == MonsterPartType::Arm || part->partType() == MonsterPartType::Leg)
            part->sceneObject().SetActive(shown);
    if (ear) ear->SetActive(!shown);
}

void WalkTeapot::Idle(int type) {
    AttackMonster::Idle(type);
    if (idleStatus() == MonsterIdleStatus::Sleep) ShowLimbs(false);
}
MonsterIdleStatus WalkTeapot::WakeUpFromSleep(CompleteCall callback) {
    bool slept = AttackMonster::WakeUpFromSleep(std::move(callback)) == MonsterIdleStatus::Sleep;
    if (slept) ShowLimbs(true);
    return slept ? MonsterIdleStatus::Sleep : MonsterIdleStatus::Normal;
}

bool WalkTeapot::SwitchMoveStyle(MoveStyle style) {
    if (!AttackMonster::SwitchMoveStyle(style)) return false;
    if (smoke) smoke->SetActive(style == MoveStyle::Run);
    return true;
}

void WalkTeapot::BackToBornState() {
    AttackMonster::BackToBornState();
    SwitchSuipian(true);
}
bool WalkTeapot::Exc(const Damage& damage) {
    bool kills = AttackMonster::Exc(damage);
    if (kills) SwitchSuipian(false);
    return kills;
}
bool WalkTeapot::OnDead(const Ref<ITarget>& part, DeadType type, const Damage& damage) {
    if (isAlive()) SwitchSuipian(false);
    if (ear) ear->SetActive(false);
    return AttackMonster::OnDead(part, type, damage);
}

// Elites

// He is let down before he is seen.
void EliteWaterMonkey::PlayBornAnimation(CompleteCall callback) {
    animator().alwaysAnimate = true;
    EliteMonster::PlayBornAnimation([self = Ref<EliteWaterMonkey>(this), callback = std::move(callback)] {
        if (self) self->animator().alwaysAnimate = false;
        if (callback) callback();
    });
}

bool EliteQingBody::canHurt() const {
    return idleStatus() == MonsterIdleStatus::Normal && EliteMonster::canHurt();
}

// He doesn't deign to turn round.
bool WhiteNoCommon::Alarm() {
    bool alarmed = EliteMonster::Alarm();
    if (alarmed) LookAtPoint(transform().position());
    return alarmed;
}

bool BlackNoCommon::isFog() const {
    auto* puppet = transform().Find("Puppet");
    return puppet && !puppet->sceneObject().activeSelf();
}
bool BlackNoCommon::canAddParalysis() const {
    return !activeSkill<MS::BNCHookLa>() && EliteMonster::canAddParalysis();
}
void BlackNoCommon::PlayBornAnimation(CompleteCall callback) {
    static constexpr int standsThere = 18068;  // who has been waiting for the player
    if (editorData.id != standsThere) return EliteMonster::PlayBornAnimation(std::move(callback));
    if (callback) callback();
}

// Lady Liu

void GhostLiu2::OnEnabled() {
    Boss::OnEnabled();
    index = 0;
}
void GhostLiu2::BackToBornState() {
    Boss::BackToBornState();
    index = 0;
}

// Her spawner begins with the form that it has itself.
static bool BeginAnew(Monster& form) {
    auto creator = form.editorData.creator;
    if (!creator) return false;
    creator->DestroyMonster();
    creator->LoadModel();
    return true;
}
void GhostLiu3::BackToBornState() {
    if (!BeginAnew(*this)) KillFishMan::BackToBornState();
}
void GhostLiu4::BackToBornState() {
    if (!BeginAnew(*this)) LiuSon::BackToBornState();
}

}  // namespace MT

void MonsterSteps::OnCreated() {
    if (auto monster = sceneObject().GetComponent<Monster>())
        monster->onAnimationCallback.Add({this, &MonsterSteps::OnStep});
}
void MonsterSteps::OnStep(const AnimationEvent& event, int) {
    if (event.weight > leastWeight && std::find(clips.begin(), clips.end(), event.clip) != clips.end())
        sceneObject().GetComponent<Monster>()->PlayAudio(sound, 0, MonsterAudioType::Foot);
}

void AddMonsterKinds() {
    using namespace MT;
    Classes::Add<EliteMonster, QingBody, WalkTeapot, EliteWaterMonkey, EliteQingBody, WhiteNoCommon,
                 BlackNoCommon, KillFishMan, LiuSon, GhostLiu, GhostLiu2, GhostLiu3, GhostLiu4, MonsterSteps,
                 StateLook>();
}
