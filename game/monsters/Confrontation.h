#pragma once

#include "framework/kit/SimpleBehavior.h"
#include "game/monsters/AttackMonster.h"

// Circles the player between two blows: for its time, or until it can strike again.
class Confrontation : public SimpleBehavior {
    LAMPLIT_OBJECT(Confrontation, ())

public:
    bool onlyWaits = false;  // for a strike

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
    float haste() const;
    void SmoothDampToDir(const Vector3& dir);

    Ref<AttackMonster> monster;
    Ref<IConfrontationSkill> dodge;
    int _moveDir = 1, switchCount = 0;
    float standTime = 0, switchStandTime = 0;
    bool isBack = false;
    Vector3 smothFoward;
};
