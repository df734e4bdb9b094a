#pragma once

#include "game/player/weapons/Weapon.h"

// What the player can hold in this level: every weapon of the template, those that are owned, and the sword
// and the talisman that a quick change swaps.
class GameWeaponManager : public Component {
    LAMPLIT_OBJECT(GameWeaponManager, (Component), defualtWeapon, weaponList)

public:
    Ref<Weapon> defualtWeapon;  // the bare hands
    std::vector<Ref<Weapon>> weaponList, ownWeapon;
    Ref<Weapon> cSwordWeapon, cPaperWeapon;

    Ref<Weapon> FindWeapon(int id) const;
    Ref<Weapon> FindWeapon(WeaponType type) const;
    void Init(int swordId, int talismanId);  // -1: not saved
    Ref<Weapon> OnGetWeapon(int id);
    void ChangeWeapon(const Ref<Weapon>& weapon);
    Ref<Weapon> RemoveSoltWeapon(int id);
};
