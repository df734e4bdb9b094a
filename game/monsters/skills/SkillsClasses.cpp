#include "game/monsters/skills/SkillsClasses.h"

#include "game/monsters/skills/Hazards.h"
#include "game/monsters/skills/KindSkills.h"
#include "game/monsters/skills/SkillList.h"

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
}
