#pragma once

#include "framework/kit/SimpleBehavior.h"
#include "game/monsters/Monster.h"

// What monsters are about, one at a time. Spawners name the first three.

// Stands, sleeps (1) or kneels (2) where it is.
class Idle : public SimpleBehavior {
    LAMPLIT_OBJECT(Idle, ())

public:
    void OnStart(ISimpleBehaviorObject& owner, const Args& args) override;
};

// Makes its round, from point to point, and rests at each.
class Parallel : public SimpleBehavior {
    LAMPLIT_OBJECT(Parallel, ())

public:
    void OnStart(ISimpleBehaviorObject& owner, const Args& args) override;
    bool Equals(const ISimpleBehavior* other) const override;

private:
    void ParallerTo();
    int index = 1;
    Vector3 targetPoint;
};

// Goes for the player with whatever skill fits.
class Chase : public SimpleBehavior {
    LAMPLIT_OBJECT(Chase, ())

public:
    void OnStart(ISimpleBehaviorObject& owner, const Args& args) override;
    TaskStatus OnUpdate() override;

private:
    Ref<Monster> monster;
};

// Goes and looks where something was noticed; without a place, looks around where it stands.
class CheckTarget : public SimpleBehavior {
    LAMPLIT_OBJECT(CheckTarget, ())

public:
    CheckTarget() = default;
    explicit CheckTarget(const Vector3& target) : target(target), hasTarget(true) {}
    void OnStart(ISimpleBehaviorObject& owner, const Args& args) override;
    TaskStatus OnUpdate() override;
    bool Equals(const ISimpleBehavior* other) const override;

private:
    void Look();
    Ref<Monster> monster;
    Vector3 target;
    bool hasTarget = false, hasExitCheck = false;
    float searchTime = 0;
    TaskStatus status = TaskStatus::Running;
};
