#include "game/store/StoreClasses.h"

void AddStoreClasses() {}
