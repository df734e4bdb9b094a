#pragma once

#include "framework/kit/Buff.h"
#include "game/flow/Damage.h"

class AttackMonster;

// What full gauges do to a monster for a while.
class MonsterBuff : public Buff {
public:
    Ref<AttackMonster> monster() const;
};

class FireBuff : public MonsterBuff {
public:
    std::string name() const override { return "Fire"; }
    void OnInit(IBuffObject& owner, BuffType type, const Args& args) override;
    void OnAdd() override;
    void OnRemove() override;
    void OnInterval(int index) override;

private:
    Damage damage;
};

class FreezeBuff : public MonsterBuff {
public:
    std::string name() const override { return "Freeze"; }
    void OnAdd() override;
    void OnRemove() override;
};

// It trembles, and its guard breaks sooner.
class ElecticBuff : public MonsterBuff {
public:
    std::string name() const override { return "Electic"; }
};
