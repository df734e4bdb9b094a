#pragma once

#include "framework/kit/SimpleBehavior.h"
#include "game/monsters/AttackMonster.h"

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

// Circles the player between two blows.
class Confrontation : public SimpleBehavior {
    LAMPLIT_OBJECT(Confrontation, ())

public:
    void OnStart(ISimpleBehaviorObject& owner, const Args& args) override;
    TaskStatus OnUpdate() override;
    void OnEnd() override;

    int moveDir() const;  // -1 left, 1 right; 0 while it still comes to its ring
    Vector3 faceDirection() const;
    void Exit();
    Method SwitchFightLevel();
    // To which side an agent has room: -1 left, 1 right, 0 neither.
    static int GetMoveDir(bool isBack, float distance, const Monster& agent);

private:
    Vector3 GetOriPoint(const Vector3& monsterPoint, const Vector3& playerPoint) const;
    Vector3 GetMinWallPoint(const Vector3& dir) const;
    bool CaclutateMove(const Vector3& standPostion);
    bool isBehindHim() const;  // the player looks elsewhere
    void SmoothDampToDir(const Vector3& dir);

    Ref<AttackMonster> monster;
    Ref<IConfrontationSkill> dodge;
    int _moveDir = 1, switchCount = 0;
    float standTime = 0, switchStandTime = 0;
    bool isBack = false;
    Vector3 smothFoward;
};

// Small movements of one that stands around.
class IdleStyle : public Component {
    LAMPLIT_OBJECT(IdleStyle, (Component), interval, range, styleKey, triggerKey, outFree, autoRandomIdle)

public:
    Ref<Monster> monster;  // beside it
    float interval = 5;    // seconds
    Vector2 range{1, 1};   // numbers of the movements: from, to
    std::string styleKey = "IdleStyle", triggerKey = "IdleTrigger", outFree = "OutFree";
    bool autoRandomIdle = true;

    void Style();
    void BreakFree();
    void OnCreated() override;
    void OnFrame() override;

private:
    float currTime = 0;
    bool isStyle = false;
};
