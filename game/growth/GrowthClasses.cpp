#include "game/growth/GrowthClasses.h"

void AddGrowthClasses() {}
