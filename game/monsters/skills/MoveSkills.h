#pragma once

#include "framework/core/space/LineTrack.h"
#include "game/monsters/skills/MonsterSkill.h"

// Runs up to the player, and that is all.
class MonsterRun : public MonsterSkill {
    LAMPLIT_OBJECT(MonsterRun, (MonsterSkill), minDistance, maxDistance, _stopMoveDistance)

public:
    float minDistance = 0, maxDistance = 0;  // between which it wants to
    float _stopMoveDistance = 0;             // from him, at which it is there

    // A little nearer: who stops on the line itself may never have crossed it.
    float stopMoveDistance() const override { return _stopMoveDistance - 0.1f; }
    bool isOnAttackRange() const override { return false; }
    bool isWanted() const override { return IsAble() && IsWithin(minDistance, maxDistance); }
    bool isReadyRelease() const override;
    bool isRunUp() const override { return true; }

protected:
    void OnInit(ISkillObject& owner) override;
    void OnReleaseStart() override;
    void OnActionUpdate(ISkillAction& action, float percent) override;
    bool OnBreak(BreakSkillFlag flag) override;

private:
    bool isStop = false;
};

// A quick step aside while it circles the player, when he throws something at it.
class DodgeSkill : public MonsterSkill, public virtual IConfrontationSkill {
    LAMPLIT_OBJECT(DodgeSkill, (MonsterSkill), dodgeDistance, dodgeTime)

public:
    float dodgeDistance = 20, dodgeTime = 1;

    float stopMoveDistance() const override { return 0; }
    bool isWanted() const override { return false; }
    float dodgeSpeed() const override { return dodgeTime > 0 ? dodgeDistance / dodgeTime : 0; }
    int moveToward() const override { return _moveToward; }
    void behavior(Ref<Confrontation> value) override { circling = std::move(value); }

protected:
    void OnInit(ISkillObject& owner) override;
    void OnReleaseStart() override;
    void OnReleaseEnd(bool complete) override;

private:
    int _moveToward = 1;
    Ref<Confrontation> circling;
};

// Leaps along an arc to the player and strikes where it lands. The first animation is the leap, the second
// the landing.
class JumpSkill : public MonsterSkill {
    LAMPLIT_OBJECT(JumpSkill, (MonsterSkill), jumpCurve, jumpDistance, minWantedDistance, maxWantedDistance,
                   damagePoint, damageCircle, damageBounds, damageRadius, _stopMoveDistance, landEffect)

public:
    Curve jumpCurve;         // its height over the part of the way
    float jumpDistance = 0;  // short of him, on its own side
    float minWantedDistance = 0, maxWantedDistance = 0;
    int damagePoint = -1;       // the monster's point that it strikes from; -1: its middle
    bool damageCircle = false;  // with the box; otherwise all within the radius
    Bounds damageBounds;
    float damageRadius = 0, _stopMoveDistance = 0;
    std::string landEffect;

    float stopMoveDistance() const override { return _stopMoveDistance; }
    bool isWanted() const override;
    bool isReadyRelease() const override { return isWanted() && MonsterSkill::isReadyRelease(); }

protected:
    void OnInit(ISkillObject& owner) override;
    void OnReleaseStart() override;
    void OnActionUpdate(ISkillAction& action, float percent) override;
    void OnActionEnd(ISkillAction& action) override;
    void OnReleaseEnd(bool complete) override;

private:
    Vector3 jumpTarget() const;
    void OnLineComplete();  // it has landed
    Pin<LineTrack> lineTrack;
};

// Charges straight ahead until it meets the player, a wall, or the end of its way.
class ChargeSkill : public MonsterSkill {
    LAMPLIT_OBJECT(ChargeSkill, (MonsterSkill), minWantedDistance, maxWantedDistance, maxChargeDistance,
                   damageBounds, OnTriggerAnimation, hitPlayerAudio, hitSomethingAudio)

public:
    float minWantedDistance = 0, maxWantedDistance = 0, maxChargeDistance = 0;
    Bounds damageBounds;
    std::string OnTriggerAnimation;  // how it staggers after it has hit something
    std::string hitPlayerAudio, hitSomethingAudio;

    float stopMoveDistance() const override { return damageBounds.size.z / 2; }
    bool isWanted() const override { return IsAble(); }
    bool isOnAttackRange() const override { return IsWithin(minWantedDistance, maxWantedDistance); }
    virtual Transform& checkAttackPoint() const = 0;

protected:
    void OnInit(ISkillObject& owner) override;
    void OnReleaseStart() override;
    void OnActionUpdate(ISkillAction& action, float percent) override;
    void OnReleaseEnd(bool complete) override;

private:
    void FindStopPoint();
    void ChargeOn();
    void Impact(int hit);

    Vector3 stopPoint;
    bool isHurtPlayer = false, isCompleteCharge = false, hasObstacle = false;
};

// Moves its monster faster while it runs.
class ISpeedUp {
public:
    virtual ~ISpeedUp() = default;
    virtual float speedUp() const = 0;
};

// Runs in and pounces.
class PuYaoMonster : public MonsterSkill, public ISpeedUp {
    LAMPLIT_OBJECT(PuYaoMonster, (MonsterSkill), wantDistance, maxPuDistance, puSpeedK, puyaoDistance,
                   puyaoTime, damageBounds)

public:
    float wantDistance = 10, maxPuDistance = 2;  // at which it begins to run, and to pounce
    float puSpeedK = 5, puyaoDistance = 0, puyaoTime = 0;
    Bounds damageBounds;

    float stopMoveDistance() const override { return maxPuDistance - 0.1f; }
    bool isWanted() const override { return !isInCd() && IsWithin(0, wantDistance); }
    bool isOnAttackRange() const override { return Reaches(0, maxPuDistance); }
    float speedUp() const override { return puSpeedK; }
    virtual Transform& damagePoint() const = 0;

protected:
    void OnInit(ISkillObject& owner) override;
    void OnReleaseStart() override;
    void OnActionEnter(ISkillAction& action) override;
    void OnActionUpdate(ISkillAction& action, float percent) override;
    void OnReleaseEnd(bool complete) override;
    void OnAnimationCallback(const AnimationEvent& event, int index) override;
    virtual void OnPu() {}
    virtual void OnHurt(int index) {}

private:
    Pin<ISkillAction> runAction;
    Ref<Tween> tweener;
    bool isHurtPlayer = false;
};
