// What this folder's own files will do; each takes its part out of here.
#include "game/monsters/AttackMonster.h"
#include "game/monsters/status/Buffs.h"

bool StateCtrl::AddValue(float, const Damage&) {
    return false;
}
bool StateCtrl::OnUpdate() {
    return true;
}
Ref<StateCtrl> StateCtrl::Of(const AttackMonster&, const std::type_info&) {
    return {};
}

RipCtrl::RipCtrl(AttackMonster& monster) : StateCtrl(monster) {}
float RipCtrl::maxValue() const {
    return monster->data().Flaw;
}
bool RipCtrl::canAddValue() const {
    return monster->canAddRip();
}
float RipCtrl::flawDownSpeed() const {
    return monster->data().FlawDown;
}
bool RipCtrl::AddValue(float value, const Damage& damage) {
    return StateCtrl::AddValue(value, damage);
}
void RipCtrl::OnValueFull(const Damage&) {}
bool RipCtrl::OnUpdate() {
    return true;
}

#define STAND_IN(Ctrl, may, most, down, against) \
    float Ctrl::maxValue() const {               \
        return monster->data().most;             \
    }                                            \
    bool Ctrl::canAddValue() const {             \
        return monster->may();                   \
    }                                            \
    float Ctrl::flawDownSpeed() const {          \
        return monster->data().down;             \
    }                                            \
    float Ctrl::resistance() const {             \
        return monster->data().against;          \
    }                                            \
    void Ctrl::OnValueFull(const Damage&) {}
STAND_IN(FireCtrl, canAddFire, SFireDebuff, DownFireDebuff, FireResistance)
STAND_IN(FreezeCtrl, canAddFreeze, SIceDebuff, DownIceDebuff, IceResistance)
STAND_IN(ElectricCtrl, canAddElect, SThunderDebuff, DownThunderDebuff, ThunderResistance)
#undef STAND_IN

void ParalysisCtrl::AddParalysis(MonsterPartType, int, const Damage&) {}
void ParalysisCtrl::ClearPara() {
    currentValue.clear();
}
void ParalysisCtrl::OnPartFull(MonsterPartType, const Damage&) {}

Ref<AttackMonster> MonsterBuff::monster() const {
    return Ref<AttackMonster>(dynamic_cast<AttackMonster*>(owner.Get()));
}
void FireBuff::OnInit(IBuffObject& owner, BuffType type, const Args& args) {
    Buff::OnInit(owner, type, args);
}
void FireBuff::OnAdd() {
    Buff::OnAdd();
}
void FireBuff::OnRemove() {
    Buff::OnRemove();
}
void FireBuff::OnInterval(int) {}
void FreezeBuff::OnAdd() {
    Buff::OnAdd();
}
void FreezeBuff::OnRemove() {
    Buff::OnRemove();
}
void ElecticBuff::OnAdd() {
    Buff::OnAdd();
}
void ElecticBuff::OnRemove() {
    Buff::OnRemove();
}

bool AttackMonster::canAssPrivate() const {
    return false;
}
bool AttackMonster::canExcPrivate() const {
    return false;
}
bool AttackMonster::Ass(const Damage&) {
    return false;
}
void AttackMonster::AssEnd(const Damage&, int) {}
bool AttackMonster::Exc(const Damage&) {
    return false;
}
void AttackMonster::ExcEnd(const Damage&) {}
void AttackMonster::WakeUp(int, CompleteCall callback) {
    if (callback) callback();
}
