#include "game/player/weapons/GameWeaponManager.h"

#include "framework/core/values/ExtendLists.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/progression/BagManager.h"

static bool IsOwned(int id) {
    auto entity = WeaponManager::Find(id);
    return entity && entity->isGet();
}

static void GrantFirst() {
    for (auto& [id, weapon] : WeaponManager::weaponAllEntitys) {
        // That it is owned is kept at once, the bag with the level: who left before that has it all the same.
        if (weapon->isGet() && BagManager::GetBagItemNum(weapon) == 0)
            BagManager::PutToBag(weapon, 1, 0, {}, PutBagFlag::NotPizoZi);
        if (weapon->weaponData.fromStart && !weapon->isGet()) weapon->GetReward(1, RewardFlag::None);
        // A free place takes a sword. An older version left one empty when it was killed while they changed.
        if (weapon->isSword() && weapon->isGet() && !weapon->isEquip) WeaponManager::EquipWeapon(id);
    }
}

void GameWeaponManager::Load(const Ref<Player>& player, bool readData) {
    std::erase(weaponList, nullptr);  // a template may name one that is no weapon
    GrantFirst();
    for (auto& weapon : weaponList) {
        weapon->Init(player, readData);
        if (weapon->weaponType != WeaponType::Thrown && IsOwned(weapon->weaponID))
            ownWeapon.push_back(weapon);
    }
    if (defualtWeapon) defualtWeapon->Init(player, false);
}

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
    for (auto& slot : weaponSolts)
        if (slot.isFound && IsOwned(slot.id)) OnGetWeapon(slot.id);
    // The one of last time may have been forgotten since.
    cPaperWeapon = Find(ownWeapon, [&](const Weapon& one) { return one.weaponID == talismanId; });
    if (!cPaperWeapon) cPaperWeapon = FirstTalisman();

    int firstSlot = WeaponManager::weaponEquipSlots.front().weaponID;
    auto equipped = WeaponManager::Find(swordId);
    cSwordWeapon = FindWeapon(equipped && equipped->isEquip ? swordId : firstSlot);
    if (!cSwordWeapon) cSwordWeapon = FindWeapon(firstSlot);
}

void GameWeaponManager::OnGetWeapon(int id) {
    auto weapon = FindWeapon(id);
    if (!weapon) return;
    if (weapon->weaponType == WeaponType::Thrown) {
        auto slot =
            std::find_if(weaponSolts.begin(), weaponSolts.end(), [&](auto& one) { return one.id == id; });
        if (slot != weaponSolts.end()) slot->weapon = weapon;
    }
    if (ExtendUtil::Contains(ownWeapon, weapon)) return;
    ownWeapon.push_back(weapon);
    OnGetNewWeapon(id);
}

void GameWeaponManager::ChangeWeapon(const Ref<Weapon>& weapon) {
    (weapon->weaponType == WeaponType::Thrown ? cPaperWeapon : cSwordWeapon) = weapon;
}

Ref<Weapon> GameWeaponManager::RemoveSoltWeapon(int id) {
    for (auto& slot : weaponSolts)
        if (slot.weapon && slot.weapon->weaponID == id) {
            std::erase(ownWeapon, slot.weapon);
            slot.weapon = nullptr;
        }
    if (cPaperWeapon && cPaperWeapon->weaponID == id) cPaperWeapon = FirstTalisman();
    return FirstTalisman();
}

Ref<Weapon> GameWeaponManager::FirstTalisman() const {
    for (auto& slot : weaponSolts)
        if (slot.weapon) return slot.weapon;
    return {};
}
