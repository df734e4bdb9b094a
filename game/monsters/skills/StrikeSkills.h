#pragma once

#include "game/monsters/skills/MonsterSkill.h"

// Strikes what stands before it whenever one of its clips says so: with a box that turns and moves with the
// point that it strikes from, or with all that is near that point.
class StrikeSkill : public MonsterSkill {
    LAMPLIT_OBJECT(StrikeSkill, (MonsterSkill), damagePoint, isRadiusDamage, damageBounds, secondBounds,
                   thirdBounds, damageRadius, blowEffects, isHeavy)

public:
    // Shown at a point of the monster when a blow falls.
    struct BlowEffect {
        LAMPLIT_DESCRIBE(BlowEffect, (), effect, point, blow)
        std::string effect;
        int point = 0;
        int blow = -1;  // which one; -1: each
    };

    int damagePoint = 0;  // the monster's point that it strikes from; -1: its middle
    bool isRadiusDamage = false;
    Bounds damageBounds;
    std::optional<Bounds> secondBounds, thirdBounds;  // of later blows, where they reach elsewhere
    float damageRadius = 0;
    std::vector<BlowEffect> blowEffects;
    bool isHeavy = false;       // hurts more than others of its kind, and is announced: see Announce
    bool isHurtPlayer = false;  // in this release

    const Bounds& BoundsOf(int blow) const;
    PlayerDamage GetDamage(int index) const override;

protected:
    void OnInit(ISkillObject& owner) override;
    void OnReleaseEnd(bool complete) override;
    void OnActionUpdate(ISkillAction& action, float percent) override;
    void OnAnimationCallback(const AnimationEvent& event, int index) override;
    void Strike(int blow);
    void Raise();  // before the first blow
    void Announce();
    void StepOut();
    bool isFair() const;  // nobody is struck heavily from where he doesn't look, nor twice in a row

private:
    bool isRaised = false, isAnnounced = true;
    bool follows = false;  // whoever only walks away or around it; a dodge ends that
    float outwards = 0;    // to which side it steps out, from -1 to 1
};

// Walks up and strikes.
class MeleeAttack : public StrikeSkill {
    LAMPLIT_OBJECT(MeleeAttack, (StrikeSkill), minDistance, maxDistance)

public:
    float minDistance = 0, maxDistance = 0;  // of the player, when it begins

    float stopMoveDistance() const override { return maxDistance; }
    bool isOnAttackRange() const override { return Reaches(minDistance, maxDistance); }
    bool isWanted() const override { return IsAble() && isFair(); }
    void UpdateTry() override;

protected:
    void OnReleaseStart() override;
};

// Begins from further away: runs up, then strikes.
class RunMeleeAttack : public StrikeSkill {
    LAMPLIT_OBJECT(RunMeleeAttack, (StrikeSkill), maxRunDistance, wantDistance, maxWantDistance)

public:
    float maxRunDistance = 2;                      // of the player, at which the run ends
    float wantDistance = 10, maxWantDistance = 5;  // farthest and nearest from which it begins

    float stopMoveDistance() const override { return maxRunDistance - 0.1f; }  // and surely within it
    bool isOnAttackRange() const override { return Reaches(0, maxRunDistance); }
    bool isWanted() const override { return IsAble() && isFair() && IsWithin(maxWantDistance, wantDistance); }
    bool isReadyRelease() const override;
    bool isRunUp() const override { return runningAction() && runningAction() == runAction; }

protected:
    void OnInit(ISkillObject& owner) override;
    void OnReleaseStart() override;
    void OnActionEnter(ISkillAction& action) override;
    void OnActionUpdate(ISkillAction& action, float percent) override;

private:
    Pin<ISkillAction> runAction;
};
