#pragma once

// For developers and scripted runs. "monster.3.knows" tells what the one of spawner 3 knows of the player,
// and beside it "kind", "life", "hp", "about", "doing", "x", "z", "heading" and "distance".
//   do Monster NAME X Z [Idle|Parallel|Chase [ARGUMENT]]   calls one up; it makes its round over the points
//                                                          below the scene's object "Round"; to chase, it
//                                                          faces the player
//   do HurtMonster ID DAMAGE [Head|Body|Arm|Leg [STATE…]]  a blow of the player that also brings on states:
//                                                          Stagger, Guard, Fire, Frost, Thunder
void AddMonsterAids();
