/*
 * Plays monsters and their controller for battle tests, with no behaviour of its own. A test sets
 * public fields and the queries read them back; attacks leave a note in a list, so the test can
 * check which calls arrived and in what order. The controller hands out the list the test filled
 * and keeps the radius of the latest noise.
 */
#pragma once

#include "game/flow/BattleController.h"
#include "game/flow/IMonster.h"

// A monster for tests of what stands below the monsters' own room: a plain object with figures to set.
class StandInMonster : public Component, public IMonster {
    LAMPLIT_OBJECT(StandInMonster, (Component))

public:
    InitStation life = InitStation::Born;
    FightState knows = FightState::Normal;
    MonsterStation flags{};
    MonsterType type = MonsterType::Normal;
    float health = 100, mostHealth = 100, distance = 1;
    // dies is what both Ass and Exc return; neither changes life or health, so the monster stays
    // alive until the test sets life.
    bool canBeAss = true, canBeExc = false, dies = true;
    int id = 1;
    std::vector<std::string> told;  // what was done to it

    // Named with its base, since the bare name would call this override again without end.
    SceneObject& sceneObject() const override { return Component::sceneObject(); }
    Transform& transform() const override { return Component::transform(); }
    Vector3 targetPoint() const override { return transform().position() + Vector3{0, 1, 0}; }
    bool isVisiable() const override { return true; }
    Animator& animator() const override { return *Component::sceneObject().GetComponent<Animator>(); }
    MonsterModelName modelName() const override { return {"ManBody"}; }
    MonsterType monsterType() const override { return type; }
    int creatorId() const override { return id; }
    InitStation initStation() const override { return life; }
    // Health has no say: at 0 the monster still counts as alive while life is Born.
    bool isAlive() const override { return life == InitStation::Born; }
    float hp() const override { return health; }
    float maxHp() const override { return mostHealth; }
    FightState fightState() const override { return knows; }
    MonsterIdleStatus idleStatus() const override { return MonsterIdleStatus::Normal; }
    // All wanted flags must be set: with flags 1, wanted 3 leaves 1, which isn't 3, so the answer
    // is false.
    bool ContainStation(MonsterStation wanted) const override { return (flags & wanted) == wanted; }
    bool isSeePlayer() const override { return knows == FightState::Fight; }
    float toPlayerDistance() const override { return distance; }
    bool canAss() const override { return canBeAss; }
    bool canExc() const override { return canBeExc; }
    Ref<Transform> assPoint() const override { return Ref<Transform>(transform()); }
    Ref<Transform> excPoint() const override { return Ref<Transform>(transform()); }
    bool Ass(const Damage&) override { return told.push_back("Ass"), dies; }
    void AssEnd(const Damage&, int) override { told.push_back("AssEnd"); }
    bool Exc(const Damage&) override { return told.push_back("Exc"), dies; }
    void ExcEnd(const Damage&) override { told.push_back("ExcEnd"); }
    bool AddStation(MonsterStation more) override { return flags = flags | more, true; }
    bool RemoveStation(MonsterStation gone) override { return flags = flags & ~gone, true; }
};

// The monsters of a level for such tests:
// BattleController::Practise({}).AppendCtrl(New<StandInMonsterCtrl>()).
class StandInMonsterCtrl : public BattleSystem, public IMonsterCtrl {
    LAMPLIT_OBJECT(StandInMonsterCtrl, (BattleSystem))

public:
    std::vector<Ref<IMonster>> all;
    float heard = 0;  // how far the latest noise went

    std::vector<Ref<IMonster>> monsters() const override { return all; }
    void TrySensorMonster(SensorMonsterType, const Vector3&, float radius) override { heard = radius; }
    // A reset leaves the test's list and the last noise as they were.
    void ResetMonster() override {}
    void ClearStage() override {}
};
