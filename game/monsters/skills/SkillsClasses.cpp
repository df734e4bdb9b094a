#include "game/monsters/skills/SkillsClasses.h"

#include "game/monsters/skills/Hazards.h"
#include "game/monsters/skills/KindSkills.h"
#include "game/monsters/skills/SkillList.h"

// The skills and projectiles that are one of the general ones with data of their own. An R before a name is
// the red twin.
// clang-format off
#define NAMED_SKILLS(Named) \
    Named(WM3Hit, RunMeleeAttack) Named(WMSlash, MeleeAttack) Named(WMDodge, DodgeSkill) \
    Named(WMRun, MonsterRun) \
    Named(RWM3Hit, WM3Hit) Named(RWMSlash, WMSlash) Named(RWMDodge, WMDodge) Named(RWMRun, WMRun) \
    Named(EWM3Hit, WM3Hit) Named(EWMSlash, WMSlash) Named(EWMDodge, DodgeSkill) \
    Named(EWMRun, MonsterRun) Named(EWMThrowHit, ThrowAttack) \
    Named(MBClaw, RunMeleeAttack) Named(MBSlash, MeleeAttack) Named(MBDodge, DodgeSkill) \
    Named(MBRun, MonsterRun) \
    Named(RMBClaw, MBClaw) Named(RMBSlash, MBSlash) Named(RMBDodge, MBDodge) Named(RMBRun, MBRun) \
    Named(WBClaw, MeleeAttack) Named(WBSlash, RunMeleeAttack) Named(WBDodge, DodgeSkill) \
    Named(WBRun, MonsterRun) \
    Named(RWBClaw, WBClaw) Named(RWBSlash, WBSlash) Named(RWBVomit, WBVomit) Named(RWBDodge, WBDodge) \
    Named(RWBRun, WBRun) \
    Named(QBNeckHit, RunMeleeAttack) Named(QBSpikesHit, MeleeAttack) Named(QBDodge, DodgeSkill) \
    Named(QBRun, MonsterRun) \
    Named(RQBNeckHit, QBNeckHit) Named(RQBSpikesHit, QBSpikesHit) \
    Named(EQBNeckHit, QBNeckHit) Named(EQBSpikesHit, QBSpikesHit) Named(EQBRotateHit, MeleeAttack) \
    Named(EQBDodge, DodgeSkill) Named(EQBRun, MonsterRun) \
    Named(FHJuanNeckHit, RunMeleeAttack) Named(FHTongueHit, MeleeAttack) Named(FHDodge, DodgeSkill) \
    Named(FHRun, MonsterRun) \
    Named(RFHJuanNeckHit, FHJuanNeckHit) Named(RFHTongueHit, FHTongueHit) Named(RFHDodge, FHDodge) \
    Named(RFHRun, FHRun) \
    Named(WTJumpHit, MeleeAttack) Named(WTSmash, MeleeAttack) Named(WTDodge, DodgeSkill) \
    Named(WTRun, MonsterRun) \
    Named(BNCChop, MeleeAttack) Named(BNCDodge, DodgeSkill) Named(BNCJumpAttack, JumpSkill) \
    Named(BNCTokenHit, TokenHit) \
    Named(WNCSoulUmbrella, MeleeAttack) Named(WNCDodge, DodgeSkill) Named(WNCRun, ChangingRun) \
    Named(WNCTokenHit, TokenHit) \
    Named(GLChargeHit, RunMeleeAttack) Named(GLDaggerHit, MeleeAttack) Named(GLDaggerFly, ThrowAttack) \
    Named(GL2Claw, ThrowAttack) Named(GL2ShockWave, ThrowAttack) \
    Named(GL3TransformBody, TransfromPassive) \
    Named(GL4TransformBody, TransfromPassive) \
    Named(KFMContinueHit, MeleeAttack) Named(KFMContinuePi, MeleeAttack) Named(KFMFishXHit, MeleeAttack) \
    Named(KFMFishXPi, MeleeAttack) Named(KFMFishXThrow, ThrowAttack) Named(KFMJumpCloser, JumpSkill) \
    Named(GL3ContinueHit, KFMContinueHit) Named(GL3ContinuePi, KFMContinuePi) \
    Named(GL3FishXHit, KFMFishXHit) Named(GL3FishXPi, KFMFishXPi) Named(GL3FishXSao, KFMFishXSao) \
    Named(GL3FishXThrow, KFMFishXThrow) Named(GL3JumpCloser, KFMJumpCloser) \
    Named(GL3ShuaiWei, KFMShuaiWei) \
    Named(LSChujueShot, MeleeAttack) Named(LSContinueHit, MeleeAttack) Named(LSJunHit, MeleeAttack) \
    Named(LSContinueTuHit, RunMeleeAttack) Named(LSTuHit, RunMeleeAttack) \
    Named(GL4ChujueShot, LSChujueShot) Named(GL4ContinueHit, LSContinueHit) Named(GL4JunHit, LSJunHit) \
    Named(GL4ContinueTuHit, LSContinueTuHit) Named(GL4TuHit, LSTuHit) Named(GL4HandShot, LSHandShot) \
    Named(GL4Dodge, LSDodge)

#define NAMED_PROJECTILES(Named) \
    Named(FishX, FlyingObject) Named(GL2Wave, FlyingObject) Named(GLDao, FlyingObject) \
    Named(EWMShuizhu, FlyingObject) Named(EWMPenShui, FlyingObject) Named(EWMThrow, FlyingObject) \
    Named(GL2ClawQi, FlyingObject) Named(LingPai, FlyingObject)
// clang-format on

#define DECLARE_NAMED(Name, Base)                                    \
    struct Name : Base {                                             \
        using Kind = Base;                                           \
        static constexpr const char* className = #Name;              \
        const char* ClassName() const override { return className; } \
    };
namespace MS {
NAMED_SKILLS(DECLARE_NAMED)
}
namespace MT {
NAMED_PROJECTILES(DECLARE_NAMED)
}

// They are described as their kind is, which was added before: only the name is new, and what makes them.
namespace Engine {
template <class T>
static ClassInfo Named() {
    ClassInfo info = *Classes::Find(T::Kind::className);
    info.name = T::className;
    info.create = [] { return Pin<Object>(new T); };
    return info;
}
#define DESCRIBE_SKILL(Name, Kind)  \
    template <>                     \
    void Classes::Add<MS::Name>() { \
        Insert(Named<MS::Name>());  \
    }
#define DESCRIBE_PROJECTILE(Name, Kind) \
    template <>                         \
    void Classes::Add<MT::Name>() {     \
        Insert(Named<MT::Name>());      \
    }
NAMED_SKILLS(DESCRIBE_SKILL)
NAMED_PROJECTILES(DESCRIBE_PROJECTILE)
}  // namespace Engine

void AddSkillsClasses() {
    Classes::Add<SkillList, MeleeAttack, RunMeleeAttack, MonsterRun, DodgeSkill, JumpSkill, ThrowAttack,
                 TransfromPassive>();
    Classes::Add<MS::EWMPenWater, MS::WBVomit, MS::EQBBlackFogHit, MS::TokenHit, MS::BNCHookLa,
                 MS::ChangingRun, MS::BNCRun, MS::WNCCreatSoul, MS::WNCHookSoul, MS::GL2CreatResentment,
                 MS::GL2RedLinePrison, MS::GL2RoarHit, MS::KFMFishXSao, MS::KFMShuaiWei, MS::LSHandShot,
                 MS::LSDodge, MS::GL2TransformBody>();
    Classes::Add<FlyingObject, YiKouTan, FogAttack, MT::GouhunSan, MT::Ghost, YuanQi, LiuSonBullet>();
    Classes::Add<BNCWeapon, LiuSonDodgeTrigger, WhiteSanDun, Prison, CL2PrisonCenter, PrisonFog, EWWaterZhu,
                 MonkeyLookAtPlayer, HamerHurtPlayer>();
#define ADD_SKILL(Name, Kind) Classes::Add<MS::Name>();
#define ADD_PROJECTILE(Name, Kind) Classes::Add<MT::Name>();
    NAMED_SKILLS(ADD_SKILL)
    NAMED_PROJECTILES(ADD_PROJECTILE)
}
