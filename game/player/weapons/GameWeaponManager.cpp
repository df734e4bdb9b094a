#include "game/player/weapons/GameWeaponManager.h"

#include <algorithm>

template <class Fits>
static Ref<Weapon> Find(const std::vector<Ref<Weapon>>& weapons, Fits fits) {
    auto found = std::find_if(weapons.begin(), weapons.end(), [&](auto& one) { return one && fits(*one); });
    return found == weapons.end() ? Ref<Weapon>() : *found;
}

Ref<Weapon> GameWeaponManager::FindWeapon(int id) const {
    return Find(weaponList, [&](const Weapon& one) { return one.weaponID == id; });
}

Ref<Weapon> GameWeaponManager::FindWeapon(WeaponType type) const {
    return Find(weaponList, [&](const Weapon& one) { return one.weaponType == type; });
}

void GameWeaponManager::Init(int swordId, int talismanId) {
    cSwordWeapon = swordId == -1 ? FindWeapon(WeaponType::MeleeWeapon) : FindWeapon(swordId);
    cPaperWeapon = talismanId == -1 ? FindWeapon(WeaponType::Thrown) : FindWeapon(talismanId);
}

Ref<Weapon> GameWeaponManager::OnGetWeapon(int id) {
    auto weapon = FindWeapon(id);
    if (weapon && std::find(ownWeapon.begin(), ownWeapon.end(), weapon) == ownWeapon.end())
        ownWeapon.push_back(weapon);
    return weapon;
}

void GameWeaponManager::ChangeWeapon(const Ref<Weapon>& weapon) {
    (weapon->weaponType == WeaponType::Thrown ? cPaperWeapon : cSwordWeapon) = weapon;
}

Ref<Weapon> GameWeaponManager::RemoveSoltWeapon(int id) {
    std::erase_if(ownWeapon, [&](auto& one) { return !one || one->weaponID == id; });
    return Find(ownWeapon, [](const Weapon& one) { return one.weaponType == WeaponType::Thrown; });
}
