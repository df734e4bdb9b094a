#pragma once

#include "engine/animation/Animator.h"
#include "framework/core/objects/Targets.h"
#include "game/flow/BattleSystem.h"
#include "game/flow/Damage.h"
#include "game/flow/MonsterTypes.h"

// A monster as the rooms below its own know it: the player's hands, doors, lanterns. Screens, which stand
// above, use the classes of game/monsters themselves.
class IMonster : public virtual ITarget {
public:
    virtual SceneObject& sceneObject() const = 0;
    virtual Animator& animator() const = 0;  // scenes move it
    virtual MonsterModelName modelName() const = 0;
    virtual MonsterType monsterType() const = 0;
    virtual int creatorId() const = 0;                  // of the spawner that placed it
    virtual int dataId() const { return 0; }            // its row of MonsterData.table; 0: none
    virtual std::string nameKey() const { return ""; }  // of its name, in the texts

    virtual InitStation initStation() const = 0;
    virtual bool isAlive() const = 0;
    virtual float hp() const = 0;
    virtual float maxHp() const = 0;
    virtual FightState fightState() const = 0;
    bool isFighting() const { return isAlive() && fightState() == FightState::Fight; }
    bool isGreat() const { return monsterType() != MonsterType::Normal; }  // an elite or a boss
    virtual MonsterIdleStatus idleStatus() const = 0;
    virtual bool ContainStation(MonsterStation flags) const = 0;  // all of them
    virtual bool isSeePlayer() const = 0;
    virtual float toPlayerDistance() const = 0;  // over the ground

    // Silent blows on who doesn't know of the player, and executions of who has lost its guard. The monster
    // keeps whether either is possible; the scenes play at these points of its body.
    virtual bool canAss() const = 0;
    virtual bool canExc() const = 0;
    virtual Ref<Transform> assPoint() const = 0;
    virtual Ref<Transform> excPoint() const = 0;
    // The scene begins: true when it will kill. At its end the same damage is dealt.
    virtual bool Ass(const Damage& damage) = 0;
    virtual void AssEnd(const Damage& damage, int type) = 0;
    virtual bool Exc(const Damage& damage) = 0;
    virtual void ExcEnd(const Damage& damage) = 0;
    virtual void AimMonster() {}  // something is thrown at it

    virtual bool AddStation(MonsterStation flags) = 0;     // false when all were set
    virtual bool RemoveStation(MonsterStation flags) = 0;  // false unless all were set: then none is touched
};

// One collider of its body.
class IMonsterPart {
public:
    virtual ~IMonsterPart() = default;
    virtual Ref<IMonster> owner() const = 0;
    virtual MonsterPartType partType() const = 0;
};

// The monsters of the level: BattleController::GetCtrl<IMonsterCtrl>(), absent in levels without any.
class IMonsterCtrl {
public:
    virtual ~IMonsterCtrl() = default;
    static std::vector<Ref<IMonster>> Living();               // none where there is no level, either
    static bool isGreatFight();                               // an elite or a boss fights the player
    virtual std::vector<Ref<IMonster>> monsters() const = 0;  // of the present node, dead ones too
    virtual void TrySensorMonster(SensorMonsterType type, const Vector3& point, float radius) = 0;  // a noise
    virtual void ResetMonster() = 0;  // as after the player's death
    virtual void ClearStage() = 0;    // whoever hunts the player is where it began, but for a boss
};
