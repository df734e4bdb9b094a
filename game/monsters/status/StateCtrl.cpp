#include "game/monsters/status/StateCtrl.h"

#include "framework/core/run/GameDebug.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/kit/AudioManager.h"
#include "framework/kit/EffectPlay.h"
#include "game/data/DataMgr.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/status/Buffs.h"

using Flag = MonsterStation;

bool StateCtrl::AddValue(float addValue, const Damage& damage) {
    if (!canAddValue()) return false;
    currValue += addValue * (1 - resistance() / 100);
    if (currValue < maxValue()) return false;
    OnValueFull(damage);
    ClearValue();
    return true;
}

bool StateCtrl::OnUpdate() {
    currValue = currValue > 0 ? currValue - flawDownSpeed() * monster->GetUnscaleDelatime() : 0;
    return true;
}

Ref<StateCtrl> StateCtrl::Of(const AttackMonster& monster, const std::type_info& buff) {
    if (buff == typeid(FireBuff)) return monster.GetAgentCtrl<FireCtrl>();
    if (buff == typeid(FreezeBuff)) return monster.GetAgentCtrl<FreezeCtrl>();
    if (buff == typeid(ElecticBuff)) return monster.GetAgentCtrl<ElectricCtrl>();
    return {};
}

// The guard

static constexpr float holdSeconds = 2;  // after a blow it doesn't recover

RipCtrl::RipCtrl(AttackMonster& monster)
    : StateCtrl(monster), pozhanUp(DataMgr::Instance().CommonData2(33036).value) {}

float RipCtrl::maxValue() const {
    return monster->data().Flaw;
}
bool RipCtrl::canAddValue() const {
    return monster->canAddRip();
}
float RipCtrl::flawDownSpeed() const {
    return holds > 0 ? 0 : monster->data().FlawDown;
}

bool RipCtrl::AddValue(float addValue, const Damage& damage) {
    holds = holdSeconds;
    return StateCtrl::AddValue(monster->ContainBuff<ElecticBuff>() ? addValue * pozhanUp : addValue, damage);
}

bool RipCtrl::OnUpdate() {
    holds -= TimeHelper::deltaTime();
    // Whom the end of an act pulls up at once doesn't count.
    hasKnelt = monster->isFighting() && (hasKnelt || monster->ContainStation(Flag::Rip));
    return monster->isFrozen() || StateCtrl::OnUpdate();
}

void RipCtrl::OnValueFull(const Damage&) {
    if (!monster->isAlive() || !monster->AddStation(Flag::Rip)) return;
    monster->BreakAction();
    AudioManager::PlayUI("Monster_po");
    // Whoever executes it takes the flag away, and lets it get up.
    auto getUp = [body = monster] {
        if (!body || !body->ContainStation(Flag::Rip)) return;
        body->WakeUp(0);
        body->RemoveStation(Flag::Rip);
    };
    if (monster->PlayAnimation("hit_leg", 1, AnimationFlag::None, getUp)) return;
    GameDebug::LogError("monster", monster->sceneObject().name, "无法找到破绽跪地动画");
    monster->RemoveStation(Flag::Rip);
}

// Fire, frost, thunder

float ElementCtrl::maxValue() const {
    return monster->data().*row.full;
}
bool ElementCtrl::canAddValue() const {
    return (*monster.*row.canAdd)();
}
float ElementCtrl::flawDownSpeed() const {
    return monster->data().*row.down;
}
float ElementCtrl::resistance() const {
    return monster->data().*row.resistance;
}

FireCtrl::FireCtrl(AttackMonster& monster)
    : ElementCtrl(monster, {&MonsterData::SFireDebuff, &MonsterData::DownFireDebuff,
                            &MonsterData::FireResistance, &AttackMonster::canAddFire}) {}
void FireCtrl::OnValueFull(const Damage& damage) {
    Damage burn;
    burn.damage = damage.fireDamage;
    burn.isBurn = true;
    burn.weapon = damage.weapon;  // whose kill it is
    float interval = DataMgr::Instance().CommonData2(33035).value;
    buff = monster->AddBuff<FireBuff>({damage.fireTime, {interval}}, {burn});
}

FreezeCtrl::FreezeCtrl(AttackMonster& monster)
    : ElementCtrl(monster, {&MonsterData::SIceDebuff, &MonsterData::DownIceDebuff,
                            &MonsterData::IceResistance, &AttackMonster::canAddFreeze}) {}
void FreezeCtrl::OnValueFull(const Damage& damage) {
    buff = monster->AddBuff<FreezeBuff>({damage.iceTime});
}

ElectricCtrl::ElectricCtrl(AttackMonster& monster)
    : ElementCtrl(monster, {&MonsterData::SThunderDebuff, &MonsterData::DownThunderDebuff,
                            &MonsterData::ThunderResistance, &AttackMonster::canAddElect}) {}
void ElectricCtrl::OnValueFull(const Damage& damage) {
    buff = monster->AddBuff<ElecticBuff>({damage.electicTime});
}

// Staggering

int ParalysisCtrl::GetStiffe(MonsterPartType type) const {
    auto& row = monster->data();
    switch (type) {
        case MonsterPartType::Head:
            return row.headStiff;
        case MonsterPartType::Body:
        case MonsterPartType::Arm:
            return row.bodyStiff;
        case MonsterPartType::Leg:
            return row.kneelStiff;
    }
    return 0;
}

ParalysisCtrl::ParalysisCtrl(AttackMonster& monster)
    : FighterCtrl(monster), drawnK(int(DataMgr::Instance().CommonData2(33037).value)) {}

void ParalysisCtrl::AddParalysis(MonsterPartType type, int value, const Damage& damage) {
    if (!monster->canAddParalysis()) return;
    auto strike = monster->activeSkill<IMonsterActiveSkill>();
    bool draws = strike && strike->drawsBack();
    currentValue[type] += draws ? value * drawnK : value;
    if (currentValue[type] < GetStiffe(type)) return;
    ClearPara();
    OnPartFull(type, damage);
    if (!draws) return;
    EffectPlay::Play("Strike_broken", damage.hitPoint, monster->transform().eulerAngles());
    monster->PlayAudio("Strike_broken", -1, audioOfWarnings);
}

void ParalysisCtrl::ClearPara() {
    for (auto& [type, value] : currentValue) value = 0;
}

void ParalysisCtrl::OnPartFull(MonsterPartType type, const Damage& damage) {
    if (!monster->AddStation(Flag::HitParalysis)) return;
    monster->BreakAction();
    monster->WaitRemoveHit();
    std::string hit = type == MonsterPartType::Head ? "hit_head" : "hit_body";
    if (damage.weapon == WeaponType::MeleeWeapon) {
        monster->BendAlong(damage.dir);
        hit = "hit_Melee";
    }
    auto stands = [body = monster] {
        if (!body) return;
        body->RemoveStation(Flag::HitParalysis);
        body->StopRemoveHit();
    };
    if (!monster->PlayAnimation(hit, 1, AnimationFlag::None, stands))
        GameDebug::LogError("无法播放动画", hit);
}
