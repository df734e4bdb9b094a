/*
 * Registers the monster components with Classes and the two controllers with BattleSystems, then
 * calls the functions that add skills, kinds and aids. It also gives AboveFlow its switch for
 * monster logs.
 */
#include "game/monsters/MonstersClasses.h"

#include "game/flow/AboveFlow.h"
#include "game/flow/BattleSystems.h"
#include "game/monsters/Audience.h"
#include "game/monsters/Crickets.h"
#include "game/monsters/DangerMusic.h"
#include "game/monsters/MonsterAids.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/monsters/MonsterPieces.h"
#include "game/monsters/MonsterVoice.h"
#include "game/monsters/skills/SkillsClasses.h"
#include "game/monsters/types/Kinds.h"

void AddMonstersClasses() {
    Classes::Add<AttackMonster, MonsterCreator, MonsterParent, HeadPart, BodyPart, ArmPart, LegPart,
                 IdleStyle, MonsterAudioConfig, MonsterConfig, StationMachineAudio, MonsterVoice,
                 MonsterSensorPoint, TwistCheck, EscapeMonster, LiuPo, Crickets, Audience>();
    BattleSystems::Add<MonsterCtrl, DangerMusic>();
    // Looks upward from the given part for its monster and flips isLog there; a part without a
    // monster above it changes nothing and gives false.
    AboveFlow::switchMonsterLog = [](auto& part) {
        auto monster = part.template GetComponentInParent<Monster>();
        if (monster) monster->isLog(!monster->isLog());
        return bool(monster);
    };
    AddSkillsClasses();
    AddMonsterKinds();
    AddMonsterAids();
}
