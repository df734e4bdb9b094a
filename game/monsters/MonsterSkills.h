#pragma once

#include "framework/kit/Skill.h"
#include "game/flow/Damage.h"

class Confrontation;
class Monster;

// What a monster's body asks of its skills, which stand in game/monsters/skills.

class IMonsterSkill : public virtual ISkill {
public:
    virtual void TryClearCd() = 0;  // it was hurt, which may end a cooldown
};

// One that it releases because it wants to.
class IMonsterActiveSkill : public virtual IMonsterSkill, public virtual IActiveSkill {
public:
    virtual float stopMoveDistance() const = 0;  // from the player, while it runs
    virtual bool isOnAttackRange() const = 0;
    virtual bool isSkillGroup() const = 0;            // in no group, or the one that its group chose
    virtual float strengthConsume() const = 0;        // of stamina, for a miss
    virtual bool isRunUp() const { return false; }    // only brings it near: the player may be lost meanwhile
    virtual bool drawsBack() const { return false; }  // its arm is raised, and no blow has fallen yet
};

// The step aside while it circles the player. The monster moves at this speed as long as it runs.
class IConfrontationSkill : public virtual IMonsterActiveSkill {
public:
    virtual float dodgeSpeed() const = 0;
    virtual int moveToward() const = 0;  // -1 left, 1 right
    virtual void behavior(Ref<Confrontation> circling) = 0;
};

// A passive one that a hurt triggers, before the hurt takes effect. It may change it.
class IHurtPassive : public virtual IPassiveSkill {
public:
    virtual void OnHurtDamage(const Ref<ITarget>& part, Damage& damage) = 0;
    // Health that no blow takes: what the monster changes into next lives on it.
    virtual float leastHp() const { return 0; }
    virtual bool isDue() const { return false; }  // already by the blow that has just fallen
};

// Skills that share one cooldown and of which only one is offered at a time.
class ISkillGroup : public Object {
public:
    virtual int id() const = 0;
    virtual void RefreshTargetSkill(Monster& monster) = 0;  // chooses anew, if the chosen one isn't wanted
};
