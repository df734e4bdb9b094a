#pragma once

#include <array>
#include <map>

#include "framework/core/waits/AsyncLoadProcess.h"
#include "framework/ui/AttributeLanguage.h"
#include "game/data/GameAttribute.h"
#include "game/player/weapons/WeaponEntity.h"

class Weapon;

// One upgrade, which takes a weapon to the next level.
struct WeaponPart {
    Project::Data::WeaponPartData data;
    GameAttribute attribute;  // what it adds
};

// All weapons that there are, how far each can be forged, and the four slots for swords. For the whole run.
class WeaponManager {
public:
    struct WeaponEquipSlot {
        int weaponID;  // 0: free
    };
    static inline std::map<int, Ref<WeaponEntity>> weaponAllEntitys;
    static inline std::map<int, std::vector<WeaponPart>> weaponAllPartDataDic;  // from the first level on
    static inline std::map<int, Pin<SkinEntity>> allSkins;
    static inline std::array<WeaponEquipSlot, 4> weaponEquipSlots{};
    static inline Pin<AttributeLanguage> attributeLanguage;  // absent until it is loaded

    static void Init(const Pin<AsyncLoadProcess>& process);  // start-up step
    static Ref<WeaponEntity> Find(int id);                   // absent for an unknown one

    static void UpgradeWeapon(int id, int up);
    // Into the first free slot; false when there is none.
    static bool EquipWeapon(int id);
    static bool ChangeEquipWeapon(int index, int id);

    static std::string GetAttName(const Weapon& weapon, const std::string& name);  // as screens call it
    static bool GetWeaponEnoughUpGradeStatus();  // the sword in use can be forged right now

private:
    static void Place(int index, int id);
};
