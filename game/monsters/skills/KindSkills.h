#pragma once

#include "game/monsters/skills/BossWeapons.h"
#include "game/monsters/skills/MoveSkills.h"
#include "game/monsters/skills/RemoteAttack.h"
#include "game/monsters/skills/StrikeSkills.h"
#include "game/monsters/skills/TransfromPassive.h"

// What only one kind of monster can do. Names begin with whose it is: WM water monkey, WB woman's body, QB
// official, NC the two who fetch the dead, GL Lady Liu in her forms, KFM fish butcher, LS her son; E before
// it is the elite. What differs from others by its data alone has only a name (SkillList.h).
namespace MS {

// A jet of water: one event opens it, and bolts follow each other along one line.
class EWMPenWater : public ThrowAttack {
    LAMPLIT_OBJECT(EWMPenWater, (ThrowAttack), fireInterval, fireCount)

public:
    float fireInterval = 0.1f;
    int fireCount = 10;

    PlayerDamage GetDamage(int index) const override;  // of one bolt

protected:
    void OnReleaseStart() override;
    void OnReleaseGo(const AnimationEvent& event, int index) override { canFire = true; }
    void OnActionUpdate(ISkillAction& action, float percent) override;
    void OnReleaseEnd(bool complete) override;

private:
    bool canFire = false;
    float time = 0;
    int currFireCount = 0;
    Vector3 dir;
};

class WBVomit : public ThrowAttack {
    LAMPLIT_OBJECT(WBVomit, (ThrowAttack), YOffset)

public:
    Curve YOffset;  // its height over the part of its way

protected:
    void OnReleaseGo(const AnimationEvent& event, int index) override;
};

// Pieces of the dark that gather around the governor and go for the player one by one.
class EQBBlackFogHit : public RemoteAttack {
    LAMPLIT_OBJECT(EQBBlackFogHit, (RemoteAttack), fog, chaseOffset)

public:
    struct FogInfo {
        LAMPLIT_DESCRIBE(FogInfo, (), offset, delayCreat, delayFireTime)
        Vector3 offset;        // from him, as he faces the player
        float delayCreat = 0;  // seconds
        float delayFireTime = 0;
    };
    std::vector<FogInfo> fog;
    Vector3 chaseOffset;

protected:
    void OnReleaseGo(const AnimationEvent& event, int index) override;

private:
    Method Creat(Quaternion facing, FogInfo info);
};

// Warrants, thrown like a hand of cards: the first goes straight, the others beside it.
class TokenHit : public ThrowAttack {
    LAMPLIT_OBJECT(TokenHit, (ThrowAttack), creatCount, randomOffset)

public:
    int creatCount = 5;
    Vector2 randomOffset;

protected:
    void OnReleaseGo(const AnimationEvent& event, int index) override;
};

// The hook: thrown at an event, it flies until it has caught somebody or is too far, and is pulled back.
class BNCHookLa : public RemoteAttack {
    LAMPLIT_OBJECT(BNCHookLa, (RemoteAttack), offset, fireTime, laTime)

public:
    Vector3 offset;       // from the player's middle to what it aims at
    float fireTime = 1;   // seconds that it flies at most
    float laTime = 0.2f;  // and that the way back takes

protected:
    void OnInit(ISkillObject& owner) override;
    void OnDispose() override;
    void OnReleaseStart() override;
    void OnAnimationCallback(const AnimationEvent& event, int index) override;
    void OnReleaseGo(const AnimationEvent&, int) override {}
    void OnActionEnter(ISkillAction& action) override;
    void OnActionUpdate(ISkillAction& action, float percent) override;
    void OnReleaseEnd(bool complete) override;

private:
    bool IsFlightOver() const;

    Ref<BNCWeapon> weapon;
    Pin<ISkillAction> flyAction;
    Vector3 targetPoint, targetDir;  // where he stood when it began, and the way there from the hand
    bool isThrown = false;           // the throw is over, with or without the hook
};

// A run with something to do before and after it, on the spot.
class ChangingRun : public MonsterRun {
    LAMPLIT_OBJECT(ChangingRun, (MonsterRun), startAnimation, endAnimation)

public:
    std::string startAnimation, endAnimation;

protected:
    void OnReleaseStart() override;
    void OnReleaseEnd(bool complete) override;
    virtual void OnChanged() {}  // the first is over, and it still runs

private:
    void PlayStanding(const std::string& animation, std::function<void()> over);
};

// The Black one runs as fog, which nothing can hurt.
class BNCRun : public ChangingRun {
    LAMPLIT_OBJECT(BNCRun, (ChangingRun))

protected:
    void OnReleaseEnd(bool complete) override;
    void OnChanged() override { SwitchXingtai(true); }

private:
    void SwitchXingtai(bool isFog);
};

// Souls that follow the player.
class WNCCreatSoul : public RemoteAttack {
    LAMPLIT_OBJECT(WNCCreatSoul, (RemoteAttack), maxCreatCount, randomMin, randomMax, chaseOffset)

public:
    int maxCreatCount = 5;
    Vector3 randomMin, randomMax;  // around the monster, where they appear
    Vector3 chaseOffset;

protected:
    void OnReleaseGo(const AnimationEvent& event, int index) override;
};

// Umbrellas that open one after another, spin a while and fly.
class WNCHookSoul : public RemoteAttack {
    LAMPLIT_OBJECT(WNCHookSoul, (RemoteAttack), maxCreatCount, randomMin, randomMax, creatDealyMin,
                   creatDealyMax, delayFireTime, chaseOffset)

public:
    int maxCreatCount = 5;
    Vector3 randomMin, randomMax;
    float creatDealyMin = 0, creatDealyMax = 0, delayFireTime = 0;  // seconds
    Vector3 chaseOffset;

protected:
    void OnReleaseGo(const AnimationEvent&, int) override { Creat(); }

private:
    Method Creat();
};

// A grudge that follows the player until it is cut down.
class GL2CreatResentment : public RemoteAttack {
    LAMPLIT_OBJECT(GL2CreatResentment, (RemoteAttack), randomMin, randomMax, chaseOffset, maxShotCount, scale)

public:
    Vector3 randomMin, randomMax, chaseOffset;
    int maxShotCount = 3;  // hits that it takes
    float scale = 0.5f;    // and what each leaves of it

protected:
    void OnReleaseGo(const AnimationEvent& event, int index) override;
};

class GL2RedLinePrison : public RemoteAttack {
    LAMPLIT_OBJECT(GL2RedLinePrison, (RemoteAttack), duationTime)

public:
    float duationTime = 0;

protected:
    void OnReleaseGo(const AnimationEvent& event, int index) override;
};

class GL2RoarHit : public RemoteAttack {
    LAMPLIT_OBJECT(GL2RoarHit, (RemoteAttack), deleteEnergy)

public:
    float deleteEnergy = 10;  // of the player's

protected:
    void OnReleaseGo(const AnimationEvent& event, int index) override;
};

// Only at its own range: it doesn't walk up for it.
class KFMFishXSao : public MeleeAttack {
    LAMPLIT_OBJECT(KFMFishXSao, (MeleeAttack))

public:
    bool isWanted() const override { return MeleeAttack::isWanted() && isOnAttackRange(); }
};

// For who stands behind it.
class KFMShuaiWei : public MeleeAttack {
    LAMPLIT_OBJECT(KFMShuaiWei, (MeleeAttack), maxAngle)

public:
    float maxAngle = 120;  // degrees off where it looks; nothing below 90
    bool isWanted() const override;

protected:
    void LookAtPlayer() override;  // it doesn't, and ends a turn that has begun
};

// A rocket along a line that the player sees, and has a moment to leave.
class LSHandShot : public RemoteAttack {
    LAMPLIT_OBJECT(LSHandShot, (RemoteAttack), shotPoint, targetOffset, delayHurt)

public:
    std::string shotPoint;  // the path of what it leaves
    Vector3 targetOffset;
    float delayHurt = 0;  // seconds

protected:
    void OnReleaseStart() override;
    void OnReleaseGo(const AnimationEvent&, int) override { Shoot(); }

private:
    Method Shoot();
    Vector3 targetPoint;
};

// Steps aside when something comes at him: the triggers around him tell.
class LSDodge : public MonsterSkill {
    LAMPLIT_OBJECT(LSDodge, (MonsterSkill))

public:
    float stopMoveDistance() const override { return 0; }
    bool isWanted() const override { return false; }
    bool isReadyRelease() const override;
    bool CanDodge();
    bool OnHurtDamage(MonsterDir from);  // true when he steps aside

protected:
    void OnInit(ISkillObject& owner) override;
    void OnReleaseStart() override { PlayAudio(SkillAudioEvent::Start); }
    void OnReleaseEnd(bool complete) override;
};

// In her second form she takes bodies in turn, each when its time has come.
class GL2TransformBody : public TransfromPassive {
    LAMPLIT_OBJECT(GL2TransformBody, (TransfromPassive))

public:
    bool Trigger(const Args& args) override;

protected:
    int nextForm() const override;
};

}  // namespace MS
