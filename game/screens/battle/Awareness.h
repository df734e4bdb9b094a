#pragma once

#include "game/monsters/MonsterCtrl.h"

// How much the monsters of the node know of the player: the most that any living one does. Absent in levels
// without monsters.
std::optional<FightState> Awareness();
