#include "game/monsters/MonstersClasses.h"

#include "game/monsters/MonsterBehaviors.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/monsters/status/Buffs.h"

void AddMonstersClasses() {}
