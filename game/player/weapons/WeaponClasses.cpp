#include "game/player/weapons/WeaponClasses.h"

#include "engine/object/Classes.h"
#include "game/flow/GamePlay.h"
#include "game/player/weapons/GameWeaponManager.h"
#include "game/player/weapons/WeaponAnimEvents.h"
#include "game/player/weapons/WeaponFuAttackNor.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/player/weapons/WeaponPaper.h"
#include "game/player/weapons/WeaponSword.h"
#include "game/progression/Commercialize.h"

void AddWeaponClasses() {
    Classes::Add<GameWeaponManager>();
    Classes::Add<Weapon>();
    Classes::Add<WeaponArgs>();
    Classes::Add<WeaponSword>();
    Classes::Add<WeaponPaper>();
    Classes::Add<WeaponFuAttackNor>();
    Classes::Add<WeaponAnimEventReceive>();
    Classes::Add<WeaponAnimStateEvent>();

    PropEntity::Add<WeaponEntity>();
    GamePlay::AddStep("WeaponManager", WeaponManager::Init);
    Commercialize::tables[23] = [](int id) { return Pin<IRewardObject>(WeaponManager::Find(id).Get()); };
}
