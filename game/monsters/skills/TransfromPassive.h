#pragma once

#include "game/monsters/skills/MonsterSkill.h"

// One form that a monster may change into.
struct TransformContent {
    LAMPLIT_DESCRIBE(TransformContent, (), model, hpPercent, leaves, pushDistance, pushStrength, level)
    MonsterModelName model;
    float hpPercent = 0;     // of its health, below which it may
    float leaves = 0;        // of its health, that it has at least when it does
    float pushDistance = 4;  // the player is pushed away when he is nearer
    float pushStrength = 30;
    std::vector<MonsterLeveEditor> level;  // as that; empty: what its spawner says
    Ref<AttackMonster> creatMonster;       // that it last became
};

// Badly hurt, a monster becomes another one, which takes over its health and its place. One that comes back
// as itself has an act for each of its forms.
class TransfromPassive : public MonsterPassiveSkill, public virtual IHurtPassive {
    LAMPLIT_OBJECT(TransfromPassive, (MonsterPassiveSkill), transModelName, nextIndex)

public:
    std::vector<TransformContent> transModelName;  // the worse it is, the further back
    int currIndex = 0;                             // the one chosen last
    int nextIndex = 0;  // the body that Lady Liu takes next, if it is she who comes back

    bool isReadyRelease() const override;
    bool Trigger(const Args& args) override;
    void OnHurtDamage(const Ref<ITarget>&, Damage&) override {}
    float leastHp() const override;
    bool isDue() const override;
    void BeginAnew() { past = 0; }  // it is well again

protected:
    virtual int nextForm() const { return past; }
    void OnInit(ISkillObject& owner) override;
    void OnReleaseStart() override;
    void OnReleaseEnd(bool complete) override;
    bool TryForm(int index);

private:
    bool isHimself() const;
    float WornGuard() const;
    void Become(const Ref<AttackMonster>& to);
    static Method Appear(Ref<AttackMonster> to);

    int past = 0;  // forms that it has been through
};
