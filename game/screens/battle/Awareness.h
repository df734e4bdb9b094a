#pragma once

#include "game/monsters/MonsterCtrl.h"

// How much the monsters of the node know of the player: the most that any living one does. Absent in levels
// without monsters.
std::optional<FightState> Awareness();

// From feet to head, and as wide as shoulders, of everybody who could strike him now, or be struck: where
// they are seen, from the middle of the screen.
std::vector<Rect> SeenFighters();
