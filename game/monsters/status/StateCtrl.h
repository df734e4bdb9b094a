#pragma once

#include <map>

#include "framework/kit/BuffCtrl.h"
#include "game/data/MonsterTables.h"
#include "game/flow/Damage.h"
#include "game/monsters/FighterCtrl.h"

using Project::Data::MonsterData;

// A gauge of a monster that hits fill and time empties. Full, it does something to the monster and begins
// anew.
class StateCtrl : public FighterCtrl {
public:
    using FighterCtrl::FighterCtrl;

    float currValue = 0;
    Ref<Buff> buff;  // that it last put on

    virtual float maxValue() const = 0;
    virtual bool canAddValue() const { return true; }
    virtual float flawDownSpeed() const = 0;                      // a second
    virtual float resistance() const = 0;                         // percent
    virtual bool AddValue(float addValue, const Damage& damage);  // true when that filled it
    virtual void OnValueFull(const Damage& damage) = 0;
    virtual void ClearValue() { currValue = 0; }

    bool OnUpdate() override;

    // The gauge whose buff this is; absent for others.
    template <class T>
    static Ref<StateCtrl> Of(const AttackMonster& monster) {
        return Of(monster, typeid(T));
    }

private:
    static Ref<StateCtrl> Of(const AttackMonster& monster, const std::type_info& buff);
};

// Its guard: full, it goes down on its knees and can be executed.
class RipCtrl : public StateCtrl {
public:
    explicit RipCtrl(AttackMonster& monster);

    bool hasKnelt = false;  // in this fight, in whatever body

    float maxValue() const override;
    bool canAddValue() const override;
    float flawDownSpeed() const override;
    float resistance() const override { return 0; }
    bool AddValue(float addValue, const Damage& damage) override;
    void OnValueFull(const Damage& damage) override;
    bool OnUpdate() override;

private:
    const float pozhanUp;  // times as much while it is electrified
    float holds = 0;       // seconds until it may empty again
};

// Fire, frost and thunder differ by their columns, and by what they do.
class ElementCtrl : public StateCtrl {
public:
    float maxValue() const override;
    bool canAddValue() const override;
    float flawDownSpeed() const override;
    float resistance() const override;

protected:
    struct Row {
        float MonsterData::*full, MonsterData::*down, MonsterData::*resistance;
        bool (AttackMonster::*canAdd)() const;
    };
    ElementCtrl(AttackMonster& monster, const Row& row) : StateCtrl(monster), row(row) {}

private:
    const Row row;
};
class FireCtrl : public ElementCtrl {
public:
    explicit FireCtrl(AttackMonster& monster);
    void OnValueFull(const Damage& damage) override;
};
class FreezeCtrl : public ElementCtrl {
public:
    explicit FreezeCtrl(AttackMonster& monster);
    void OnValueFull(const Damage& damage) override;
};
class ElectricCtrl : public ElementCtrl {
public:
    explicit ElectricCtrl(AttackMonster& monster);
    void OnValueFull(const Damage& damage) override;
};

// How much each part of the body has borne; one too much and it staggers. A blow counts for more while it
// draws back for a strike, and may throw it out of that.
class ParalysisCtrl : public FighterCtrl {
public:
    explicit ParalysisCtrl(AttackMonster& monster);

    void AddParalysis(MonsterPartType type, int value, const Damage& damage);
    void ClearPara();
    virtual void OnPartFull(MonsterPartType type, const Damage& damage);

    void OnAgentDead() override { currentValue.clear(); }

private:
    int GetStiffe(MonsterPartType type) const;
    const int drawnK;  // how many times as much
    std::map<MonsterPartType, int> currentValue;
};
