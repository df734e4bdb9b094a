#pragma once

#include "engine/object/Callback.h"
#include "game/player/weapons/Weapon.h"

// What the player can hold in this level: every weapon of the template, those that are owned, and the sword
// and the talisman that a quick change swaps.
class GameWeaponManager : public Component {
    LAMPLIT_OBJECT(GameWeaponManager, (Component), defualtWeapon, weaponList, weaponSolts)

public:
    struct WeaponSlot {
        LAMPLIT_DESCRIBE(WeaponSlot, (), id, isFound)
        int id = 0;            // of the talisman that belongs here
        bool isFound = false;  // who owns it can throw it, without a talent
        Ref<Weapon> weapon;
    };

    Ref<Weapon> defualtWeapon;  // the bare hands
    std::vector<Ref<Weapon>> weaponList, ownWeapon;
    std::vector<WeaponSlot> weaponSolts;
    Ref<Weapon> cSwordWeapon, cPaperWeapon;
    Event<int> OnGetNewWeapon;

    // Once a level: whoever begins without sword and talisman gets the first ones.
    void Load(const Ref<Player>& player, bool readData);

    Ref<Weapon> FindWeapon(int id) const;
    Ref<Weapon> FindWeapon(WeaponType type) const;
    void Init(int swordId, int talismanId);  // -1: not saved
    void OnGetWeapon(int id);                // the hands go on with what they hold
    void ChangeWeapon(const Ref<Weapon>& weapon);
    Ref<Weapon> RemoveSoltWeapon(int id);  // gives the next talisman

private:
    Ref<Weapon> FirstTalisman() const;
};
