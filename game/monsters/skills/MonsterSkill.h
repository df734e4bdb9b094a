#pragma once

#include <optional>

#include "game/data/MonsterTables.h"
#include "game/monsters/AttackMonster.h"
#include "game/player/PlayerDamage.h"

class SkillGroup;

using Project::Data::MonsterSkillData;

LAMPLIT_DEFINE_ENUM(SkillAudioEvent, Start, Complete, Break)

LAMPLIT_DEFINE_ENUM(AfterAttackStyle, None, Duizhi, Roar)  // Duizhi: it circles the player

struct SkillAnimation {
    LAMPLIT_DESCRIBE(SkillAnimation, (), animation, speed)
    std::string animation;
    float speed = 1;
};

struct SkillAudioInfo {
    LAMPLIT_DESCRIBE(SkillAudioInfo, (), type, audio, part)
    SkillAudioEvent type{};
    std::string audio;
    MonsterAudioType part{};
    Ref<AudioSourceProxy> proxy;  // that sounds, or did
};

enum class SkillMoment { Start, Blow, End };
LAMPLIT_DEFINE_ENUM(SkillSpan, Whole, FromBlow, UntilBlow)

// Something of the puppet that is there, or is gone, only while a skill runs.
struct SkillProp {
    LAMPLIT_DESCRIBE(SkillProp, (), part, span, gone)
    std::string part;  // its path below the monster
    SkillSpan span{};
    bool gone = false;
};

// Anything that a monster does to the player, or in order to. What it is worth stands in its row of
// MonsterSkillData, what it looks like in its asset:
//     "MBSlash": {"dbId": 19011, "animation": [{"animation": "MBSlash"}], "damageBounds": {…}}
class MonsterSkillBase : public Skill, public virtual IMonsterSkill {
    LAMPLIT_OBJECT(MonsterSkillBase, (Skill), dbId, group, animation, audio, props, addStation)

public:
    int dbId = 0;    // its row
    int group = -1;  // shares its cooldown with those of the same number
    std::vector<SkillAnimation> animation;
    std::vector<SkillAudioInfo> audio;
    std::vector<SkillProp> props;
    MonsterStation addStation = MonsterStation::Attack;  // while it runs
    std::optional<MonsterSkillData> dbData;

    Ref<AttackMonster> monster() const;
    virtual PlayerDamage GetDamage(int index) const;  // of its nth blow; the last one counts for all after it
    void PlayAudio(SkillAudioEvent type);
    void StopAudio(SkillAudioEvent type);
    void TryClearCd() override;
    int KeyId() const override { return dbId; }

protected:
    void OnInit(ISkillObject& owner) override;
    void OnDispose() override {}
    void OnReleaseStart() override;
    void OnReleaseEnd(bool complete) override;
    bool OnBreak(BreakSkillFlag flag) override;
    void AddAnimations(int layer = 0, AnimationFlag flag = AnimationFlag::None);  // all, one after another
    void PushAnimation(const SkillAnimation& one, int layer, AnimationFlag flag = AnimationFlag::None);
    bool IsOwnClip(const AnimationEvent& event) const;
    Transform& Point(int index) const;  // of the monster; -1: its middle
    static Vector3 PlayerPoint();       // where he stands
    static Vector3 PlayerMiddle();      // what meets it meets him, also when he crouches
    void SetProps(SkillMoment moment);
    void HoldStation();
    void DropStation();  // also when something else has taken a part of it away

private:
    std::vector<float> factors;  // of its damage, for each blow
};

// One that it releases because it wants to.
class MonsterSkill : public MonsterSkillBase, public virtual IMonsterActiveSkill {
    LAMPLIT_OBJECT(MonsterSkill, (MonsterSkillBase), setDamagePoint, hurtAfter, NothurtAfter)

public:
    bool setDamagePoint = false;  // the point that it strikes from moves to where its box begins
    AfterAttackStyle hurtAfter = AfterAttackStyle::None, NothurtAfter = AfterAttackStyle::None;
    Pin<SkillGroup> skillGroup;

    virtual bool isInCd() const;
    bool isWanted() const override { return !isInCd(); }
    bool isReadyRelease() const override;
    bool isOnAttackRange() const override { return true; }
    bool isSkillGroup() const override;
    bool drawsBack() const override;
    void UpdateTry() override;
    float strengthConsume() const override { return dbData ? dbData->strengthConsume : 0; }
    float randomWeight() const override { return 100; }
    void EnterAfterStyle(AfterAttackStyle style);

protected:
    void OnInit(ISkillObject& owner) override;
    void OnDispose() override;
    void OnReleaseEnd(bool complete) override;
    // Of any of the monster's clips, while this skill runs.
    virtual void OnAnimationCallback(const AnimationEvent& event, int index) {}

    bool IsAble() const { return isActive() && station() == SkillStation::Ready && !isInCd(); }
    bool IsWithin(float nearest, float farthest) const;  // the player's distance
    bool Reaches(float nearest, float farthest) const;   // and its blows get to him
    void Approach(MoveStyle style, std::function<void(bool arrived)> callback = nullptr);
    virtual void LookAtPlayer();
    void KeepDistance(float nearest, float farthest = 1e9f);  // by a step in each frame

    void OnRelesePrepare() override { hasStruck = false; }

private:
    void HearClip(const AnimationEvent& event, int index);
    bool hasStruck = false;
};

// One that happens to it.
class MonsterPassiveSkill : public MonsterSkillBase, public virtual IPassiveSkill {
    LAMPLIT_OBJECT(MonsterPassiveSkill, (MonsterSkillBase))

public:
    bool isReadyRelease() const override;
    bool Trigger(const Args&) override { return true; }
};
