#include "game/screens/battle/MonsterBlood.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/time/TimeHelper.h"
#include "game/player/Player.h"
#include "game/screens/battle/Awareness.h"
#include "game/screens/battle/Gauge.h"
#include "game/screens/battle/MonsterMark.h"

void MonsterBlood::OnCreated() {
    for (auto& bar : monsterBloodConfigs) bar->damageTipParent = damageTipParent;
    bossBloodObj->damageTipParent = damageTipParent;
    ObjectPool::Cache("UI/GameUI/DamageTip_2.prefab", 20);  // a number that is late tells of another blow
    EventCenter::Register(Events::OnMonsterDamage, {this, &MonsterBlood::OnMonsterDamage});
    EventCenter::Register(Events::PreDamageMonster, {this, &MonsterBlood::BeforeThePlayerAttacksTheMonster});
    EventCenter::Register(Events::OnPlayerDeath, {this, &MonsterBlood::CloseBloodObj});
    EventCenter::Register(Events::LoadSceneEvent, {this, &MonsterBlood::ResetMonsterBlood});
    EventCenter::Register(Events::BossBattle, {this, &MonsterBlood::EnterBossBattle});
}

// Whom the level lets die the player didn't strike: it has a bar only if it had one before.
void MonsterBlood::OnMonsterDamage(const Ref<AttackMonster>& monster, const Ref<MonsterPart>& part,
                                   const Damage& hit) {
    bool isStruck = hit.weapon != WeaponType::Knife;
    float before = std::exchange(lifeBefore, -1.0f);
    if (!isStruck && monster != xianshiyong().attackMonster && monster != bossBloodObj->attackMonster) return;
    // Who burns beside the one he strikes takes the bar from nobody.
    auto& shown = bossBloodObj->sceneObject().activeSelf() ? *bossBloodObj : xianshiyong();
    bool isOther = shown.sceneObject().activeSelf() && shown.attackMonster != monster;
    if (!hit.isBurn || !isOther)
        monster.As<MT::EliteMonster>() ? AttackBossChangeBlood(monster, part, hit)
                                       : PuTongGuaiBeiDa(monster, part, hit, before);
    if (isStruck && hit.damage >= 1) MonsterMark::Show("DamageTip_2", damageTipParent, part, hit);
}

void MonsterBlood::PuTongGuaiBeiDa(const Ref<AttackMonster>& monster, const Ref<MonsterPart>& part,
                                   const Damage& hit, float before) {
    if (monster->hp() <= 0 && Player::player && Player::player->inTimeline)
        return ResetMonsterBlood();  // it was seen to the end
    auto& bar = xianshiyong();
    bossBloodObj->sceneObject().SetActive(false);
    bool isOther = std::exchange(target, monster->creatorId()) != monster->creatorId();
    if (before >= 0) bar.attackBlood->fillAmount = before;
    bar.Hit(monster, part, hit, blockEffectsTime);
    if (!isOpen)
        bar.Fade(0, 1, bloodObjDisTime);
    else if (isOther)
        PlayChangeBloodAnimation();
    isOpen = true;
    if (monster->hp() > 0)
        deadFor = -1;
    else if (deadFor < 0)
        deadFor = 0;
}

void MonsterBlood::PlayChangeBloodAnimation() {
    Tweens::Kill(xianshiyong());
    xianshiyong().monsterBloodCanvasGroup->alpha = 1;
    donghuayong().Copy(xianshiyong());
    donghuayong().Fade(1, 0, disappearTime);
    donghuayong().tween->Restart();
}

// What it is about to take stays lit.
void MonsterBlood::BeforeThePlayerAttacksTheMonster(const Ref<AttackMonster>& monster) {
    lifeBefore = PartOf(monster->hp(), monster->maxHp());
}

void MonsterBlood::EnterBossBattle(const Ref<MT::EliteMonster>& boss) {
    ResetMonsterBlood();
    auto& bar = *bossBloodObj;
    float seen = bar.sceneObject().activeSelf() ? bar.monsterBloodCanvasGroup->alpha : 0;
    bar.Show(boss);
    bar.attackBlood->fillAmount = bar.monsterBlood->fillAmount;
    if (bar.monsterBlock->value() == 1 && boss->hp() > 0) bar.ShowBreak(blockEffectsTime);
    bar.Fade(seen, 1, 1);  // another body of hers goes on with it
}

void MonsterBlood::AttackBossChangeBlood(const Ref<AttackMonster>& monster, const Ref<MonsterPart>& part,
                                         const Damage& hit) {
    if (monster->hp() <= 0) return bossBloodObj->Reset();
    ResetMonsterBlood();  // it stands in the same place
    auto& alpha = bossBloodObj->monsterBloodCanvasGroup->alpha;
    if (alpha == 0) alpha = 1;
    bossBloodObj->Hit(monster, part, hit, 0);
}

// An elite who hunts the player, whoever was struck meanwhile.
static Ref<MT::EliteMonster> Hunter() {
    if (!Player::player || !Player::player->IsAlive()) return {};
    for (auto& monster : IMonsterCtrl::Living())
        if (auto elite = monster.As<MT::EliteMonster>(); elite && elite->isFighting()) return elite;
    return {};
}

void MonsterBlood::OnFrame() {
    LetGo();
    if (!isOpen && !bossBloodObj->sceneObject().activeSelf())
        if (auto boss = Hunter()) EnterBossBattle(boss);
    for (auto* bar : {&xianshiyong(), &*bossBloodObj}) bar->Step();
    LetEyesThrough();
    if (!isOpen || xianshiyong().monsterBloodCanvasGroup->alpha < 1) return;
    if (deadFor >= 0) {
        if ((deadFor += TimeHelper::deltaTime()) > deadTime) FadeOut();
    } else if (Awareness() == FightState::Normal) {
        FadeOut();
    }
}

// Whoever looks at the chest of a tall one has its eyes behind the bar.
void MonsterBlood::LetEyesThrough() {
    constexpr float faint = 0.35f, fadeTime = 0.2f, moment = 0.5f;
    float seconds = TimeHelper::deltaTime();
    hidFor = xianshiyong().HidesEyes() || bossBloodObj->HidesEyes() ? moment : hidFor - seconds;
    bars->alpha = MoveTowards(bars->alpha, hidFor > 0 ? faint : 1, seconds / fadeTime);
}

void MonsterBlood::FadeOut() {
    isOpen = false, deadFor = -1;
    xianshiyong().Fade(1, 0, hp0Time);
}

void MonsterBlood::ResetMonsterBlood() {
    isOpen = false, deadFor = -1;
    for (auto& bar : monsterBloodConfigs) bar->Reset();
}

void MonsterBlood::LeaveStage() {
    ResetMonsterBlood();
    for (auto& mark : damageTipParent->sceneObject().GetComponentsInChildren<MonsterMark>())
        mark->ResetDamageTip();
}

// Who has given up, or is back where he began, takes his bar with him. One who is struck unawares first turns
// round.
void MonsterBlood::LetGo() {
    constexpr float moment = 1;
    auto& boss = bossBloodObj->attackMonster;
    bool stays = !bossBloodObj->sceneObject().activeSelf() || (boss && boss->isFighting());
    idleFor = stays ? 0 : idleFor + TimeHelper::deltaTime();
    if (idleFor > moment) bossBloodObj->Reset();
}

void MonsterBlood::CloseBloodObj() {
    ResetMonsterBlood();
    bossBloodObj->Reset();
}
