/*
 * Declares a passive monster whose answers hang on three flags, and the battle system that lists
 * such monsters. A finishing move runs through it in order: canAss or canExc allows it, Ass or Exc
 * tells whether it kills, and AssEnd or ExcEnd lets the puppet fall. Most other overrides return
 * constants, so it neither notices the player nor changes station.
 */
#pragma once

#include "engine/animation/Animator.h"
#include "game/flow/BattleSystem.h"
#include "game/flow/IMonster.h"

namespace Samples {

// A puppet that stands still and lets the player do whatever he likes to it.
class SamplePuppet : public Component, public IMonster {
    LAMPLIT_OBJECT(SamplePuppet, (Component))

public:
    // Health, life and station are all derived from dead, so there is no separate health to keep
    // in step. survives makes Ass and Exc return false and keeps Fall from doing anything.
    bool open = false, dead = false, survives = false;  // open: its guard is broken

    SceneObject& sceneObject() const override { return Component::sceneObject(); }
    Transform& transform() const override { return Component::transform(); }
    Vector3 targetPoint() const override { return transform().position() + Vector3{0, 1, 0}; }
    bool isVisiable() const override { return true; }
    Animator& animator() const override { return *sceneObject().GetComponent<Animator>(); }
    MonsterModelName modelName() const override { return MonsterModelName::ManBody; }
    MonsterType monsterType() const override { return MonsterType::Normal; }
    int creatorId() const override { return 1; }
    InitStation initStation() const override { return dead ? InitStation::Dead : InitStation::Born; }
    bool isAlive() const override { return !dead; }
    // There is nothing between full and empty: 100 until it falls, then 0.
    float hp() const override { return dead ? 0 : 100; }
    float maxHp() const override { return 100; }
    FightState fightState() const override { return FightState::Normal; }
    MonsterIdleStatus idleStatus() const override { return MonsterIdleStatus::Normal; }
    bool ContainStation(MonsterStation) const override { return false; }
    bool isSeePlayer() const override { return false; }
    float toPlayerDistance() const override;
    // The guard decides between the two moves: canAss holds while it is closed, canExc once it is
    // open. They are never both true, and a dead puppet allows neither.
    bool canAss() const override { return !dead && !open; }
    bool canExc() const override { return !dead && open; }
    Ref<Transform> assPoint() const override { return Ref<Transform>(transform().Find("AssPoint")); }
    Ref<Transform> excPoint() const override { return Ref<Transform>(transform().Find("ExcPoint")); }
    bool Ass(const Damage&) override { return !survives; }
    void AssEnd(const Damage&, int) override { Fall("AssDead"); }
    bool Exc(const Damage&) override { return !survives; }
    void ExcEnd(const Damage&) override { Fall("ExcDead"); }
    bool AddStation(MonsterStation) override { return false; }
    bool RemoveStation(MonsterStation) override { return false; }

private:
    // Marks the puppet dead and plays the given state on its "Death" layer, unless survives is
    // set.
    void Fall(const char* state);
};

class SamplePuppets : public BattleSystem, public IMonsterCtrl {
    LAMPLIT_OBJECT(SamplePuppets, (BattleSystem))

public:
    // In order of adding; the script commands take the last one.
    std::vector<Ref<IMonster>> all;
    void Add(const std::string& kind);  // before the player, who stands behind it

    // Returns a copy, so a caller can go through it while puppets are added.
    std::vector<Ref<IMonster>> monsters() const override { return all; }
    void TrySensorMonster(SensorMonsterType, const Vector3&, float) override {}
    void ResetMonster() override {}
};

void AddSamplePuppets();

}  // namespace Samples
