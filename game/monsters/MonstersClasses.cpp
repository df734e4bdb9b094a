#include "game/monsters/MonstersClasses.h"

void AddMonstersClasses() {}
