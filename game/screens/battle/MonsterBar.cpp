#include "game/screens/battle/MonsterBar.h"

#include "framework/core/time/TimeHelper.h"
#include "framework/ui/Language.h"
#include "game/monsters/status/Buffs.h"
#include "game/player/Player.h"
#include "game/screens/battle/Gauge.h"
#include "game/screens/battle/MonsterMark.h"

constexpr float reduceHpTime = 1;  // of what the last hits took

static float BreakOf(const AttackMonster& monster) {
    auto guard = monster.GetAgentCtrl<RipCtrl>();
    return guard ? PartOf(guard->currValue, guard->maxValue()) : 0;
}

bool Debuff::SetDebuffValue(const AttackMonster& monster) {
    Ref<StateCtrl> gauge;
    bool holds = (type == 0 && monster.ContainBuff<ElecticBuff>(&gauge)) ||
                 (type == 1 && monster.ContainBuff<FreezeBuff>(&gauge)) ||
                 (type == 2 && monster.ContainBuff<FireBuff>(&gauge));
    if (!gauge) return Clear(), false;
    value = debuffValue->fillAmount = PartOf(gauge->currValue, gauge->maxValue());
    float full = gauge->buff ? gauge->buff->option().totalTime : 0;
    maxDebuffValue->fillAmount = full > 0 ? PartOf(full - gauge->buff->elapsedTime(), full) : 0;
    MaxValueDown->SetActive(holds);
    sceneObject().SetActive(holds || value > 0);
    return !std::exchange(isDebuff, holds) && holds;
}

void Debuff::Clear() {
    value = debuffValue->fillAmount = maxDebuffValue->fillAmount = 0;
    isDebuff = false;
    sceneObject().SetActive(false);
}

void MonsterBloodConfig::Show(const Ref<AttackMonster>& monster) {
    if (attackMonster != monster) {
        isSquatDown = false;
        blockEffects->SetActive(false);
        for (auto& state : Debuffs) state->Clear();
    }
    attackMonster = monster;
    sceneObject().SetActive(true);
    ShowName();
    monsterBlood->fillAmount = PartOf(monster->hp(), monster->maxHp());
    monsterBlock->value(BreakOf(*monster));
}

void MonsterBloodConfig::ShowName() {
    if (attackMonster) monsterName->text = Language::GetContent(attackMonster->nameKey());
}

void MonsterBloodConfig::Hit(const Ref<AttackMonster>& monster, const Ref<MonsterPart>& part,
                             const Damage& hit, float breakSeconds) {
    monsterPart = part, damage = hit;
    Show(monster);
    for (auto& state : Debuffs) SetDebuffValue(*state);
    if (monster->hp() <= 0 || !monster->ContainStation(MonsterStation::Rip)) return;
    if (std::exchange(isSquatDown, true)) return;
    ShowBreak(breakSeconds);
    MonsterMark::Show("SX_pozhan", damageTipParent, part, hit);
}

void MonsterBloodConfig::SetDebuffValue(Debuff& state) {
    static constexpr const char* marks[] = {"SX_cuiruo", "SX_dongjie", "SX_Fire"};
    if (state.SetDebuffValue(*attackMonster) && attackMonster->hp() > 0)
        MonsterMark::Show(marks[state.type], damageTipParent, monsterPart, damage);
}

void MonsterBloodConfig::ShowBreak(float seconds) {
    blockEffects->SetActive(true);
    breakTime = seconds;
}

void MonsterBloodConfig::Step() {
    if (breakTime > 0 && (breakTime -= TimeHelper::deltaTime()) <= 0) blockEffects->SetActive(false);
    if (isSquatDown && !(attackMonster && attackMonster->ContainStation(MonsterStation::Rip))) {
        isSquatDown = false;
        blockEffects->SetActive(false);
    }
    if (!attackMonster) return;

    float &band = attackBlood->fillAmount, life = monsterBlood->fillAmount;
    if (band != life) {
        band = SmoothDamp(band, life, velocity, reduceHpTime, TimeHelper::deltaTime());
        if (std::abs(band - life) < 0.001f) band = life, velocity = 0;
    }
    for (auto& state : Debuffs)
        if (state->isDebuff || state->value > 0) SetDebuffValue(*state);
    if (monsterBlock->value() > 0) monsterBlock->value(BreakOf(*attackMonster));
}

bool MonsterBloodConfig::HidesEyes() const {
    auto camera = Player::player ? Player::player->evCamera : Ref<Camera>();
    if (!camera || !attackMonster || !attackMonster->eye) return false;
    Vector3 at = camera->WorldToScreen(attackMonster->eye->transform().position());
    return at.z > 0 && RectTransform::Get(*front).ContainsScreenPoint({at.x, at.y});
}

void MonsterBloodConfig::Copy(const MonsterBloodConfig& other) {
    monsterName->text = other.monsterName->text;
    monsterBlood->fillAmount = other.monsterBlood->fillAmount;
    monsterBlock->value(other.monsterBlock->value());
    attackBlood->fillAmount = 0;
}

void MonsterBloodConfig::Fade(float from, float to, float seconds) {
    Tweens::Kill(*this);
    sceneObject().SetActive(true);
    monsterBloodCanvasGroup->alpha = from;
    auto& fade = monsterBloodCanvasGroup->FadeTo(to, seconds).Unscaled().Id(*this);
    if (to == 0)
        fade.OnComplete([self = Ref(this)] {
            if (self) self->Reset();
        });
}

void MonsterBloodConfig::Reset() {
    Tweens::Kill(*this);
    attackMonster = {}, monsterPart = {};
    isSquatDown = false;
    velocity = breakTime = 0;
    blockEffects->SetActive(false);
    for (auto& state : Debuffs) state->Clear();
    sceneObject().SetActive(false);
}
