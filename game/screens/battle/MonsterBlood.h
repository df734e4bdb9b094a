#pragma once

#include "game/monsters/types/EliteMonster.h"
#include "game/screens/battle/MonsterBar.h"

// Tells of whom the player fights: the bar of an ordinary monster, or that of an elite in its place, numbers
// for what each hit took, and marks for what it did.
class MonsterBlood : public Component {
    LAMPLIT_OBJECT(MonsterBlood, (Component), monsterBloodConfigs, bossBloodObj, bars, damageTipParent,
                   hp0Time, deadTime, blockEffectsTime, disappearTime, bloodObjDisTime)

public:
    static constexpr bool bindsByName = true;
    // Two of a kind: the second shows the target. When the player turns to another one, the first, which
    // looks the same, rises from it and fades.
    std::vector<Ref<MonsterBloodConfig>> monsterBloodConfigs;
    Ref<MonsterBloodConfig> bossBloodObj;
    Ref<CanvasGroup> bars;  // all three
    Ref<Transform> damageTipParent;
    float blockEffectsTime = 1, disappearTime = 0.3f, bloodObjDisTime = 1;
    float deadTime = 1.5f, hp0Time = 1;  // how long the dead are shown, and then fade

    void OnMonsterDamage(const Ref<AttackMonster>& monster, const Ref<MonsterPart>& part, const Damage& hit);
    void BeforeThePlayerAttacksTheMonster(const Ref<AttackMonster>& monster);
    void EnterBossBattle(const Ref<MT::EliteMonster>& boss);
    void CloseBloodObj();
    void LeaveStage();  // to a story: what was told of the last fight is not there after it

    void OnCreated() override;
    void OnFrame() override;

private:
    void PuTongGuaiBeiDa(const Ref<AttackMonster>& monster, const Ref<MonsterPart>& part, const Damage& hit,
                         float before);
    void AttackBossChangeBlood(const Ref<AttackMonster>& monster, const Ref<MonsterPart>& part,
                               const Damage& hit);
    void PlayChangeBloodAnimation();
    void ResetMonsterBlood();
    void LetGo();
    void LetEyesThrough();
    void FadeOut();

    MonsterBloodConfig& donghuayong() const { return *monsterBloodConfigs.at(0); }
    MonsterBloodConfig& xianshiyong() const { return *monsterBloodConfigs.at(1); }
    bool isOpen = false;    // the target's bar has come to stay
    int target = 0;         // the spawner of whom it shows
    float deadFor = -1;     // seconds since the target died; below 0 it lives
    float idleFor = 0;      // seconds since the boss has stopped fighting
    float hidFor = 0;       // seconds for which they still let eyes through
    float lifeBefore = -1;  // the blow that falls now; below 0 it kills
};
