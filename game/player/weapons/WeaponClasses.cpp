#include "game/player/weapons/WeaponClasses.h"

#include "engine/object/Classes.h"
#include "game/player/weapons/GameWeaponManager.h"
#include "game/player/weapons/WeaponAnimEvents.h"
#include "game/player/weapons/WeaponSword.h"

void AddWeaponClasses() {
    Classes::Add<GameWeaponManager>();
    Classes::Add<Weapon>();
    Classes::Add<WeaponArgs>();
    Classes::Add<WeaponSword>();
    Classes::Add<WeaponAnimEventReceive>();
    Classes::Add<WeaponAnimStateEvent>();
}
