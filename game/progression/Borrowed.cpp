/*
 * Copies the bag to records before the battle, and rebuilds it from them before the save returns.
 */
#include "game/progression/Borrowed.h"

#include "game/data/SaveStore.h"
#include "game/progression/BagManager.h"

void Borrowed::BattlePrepare(EnterNodeType) {
    bag = BagManager::Records();
    SaveFileStore::Lend(SaveStore::savePath);
}

void Borrowed::ExitBattle(OutGameStation) {
    BagManager::Become(bag);
    SaveFileStore::GiveBack(SaveStore::savePath);
}
