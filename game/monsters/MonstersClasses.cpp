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
    Classes::Add<AttackMonster>();
    Classes::Add<MonsterCreator>();
    Classes::Add<MonsterParent>();
    Classes::Add<HeadPart>();
    Classes::Add<BodyPart>();
    Classes::Add<ArmPart>();
    Classes::Add<LegPart>();
    Classes::Add<IdleStyle>();
    Classes::Add<MonsterAudioConfig>();
    Classes::Add<MonsterConfig>();
    Classes::Add<StationMachineAudio>();
    Classes::Add<MonsterVoice>();
    Classes::Add<MonsterSensorPoint>();
    Classes::Add<TwistCheck>();
    Classes::Add<EscapeMonster>();
    Classes::Add<LiuPo>();
    Classes::Add<Crickets>();
    Classes::Add<Audience>();
    BattleSystems::Add<MonsterCtrl>();
    BattleSystems::Add<DangerMusic>();
    AboveFlow::switchMonsterLog = [](auto& part) {
        auto monster = part.template GetComponentInParent<Monster>();
        if (monster) monster->isLog(!monster->isLog());
        return bool(monster);
    };
    AddSkillsClasses();
    AddMonsterKinds();
    AddMonsterAids();
}
