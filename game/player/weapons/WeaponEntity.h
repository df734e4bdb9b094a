#pragma once

#include "game/data/PlayerTables.h"
#include "game/data/SaveTables.h"
#include "game/flow/Damage.h"
#include "game/player/weapons/SkinEntity.h"
#include "game/progression/PropEntity.h"

// A weapon as an item: whether the player owns it, how far it is forged, and in which slot it is carried.
// What the hands hold in a level is a Weapon.
class WeaponEntity : public PermanentEntity {
    LAMPLIT_OBJECT(WeaponEntity, (PermanentEntity))

public:
    using PermanentEntity::GetReward;

    explicit WeaponEntity(Project::Data::PropData row);
    const Project::Data::WeaponData weaponData;
    bool isSword() const { return WeaponType(weaponData.type) == WeaponType::MeleeWeapon; }
    bool isTalisman() const { return WeaponType(weaponData.type) == WeaponType::Thrown; }

    int level = 0;
    bool isEquip = false;
    int equipIndex = -1;      // its slot; -1: none
    int lastEquipIndex = -1;  // also after it was put away
    Event<> resetLevel;
    std::vector<Ref<SkinEntity>> weaponSkins;
    Ref<SkinEntity> equipSkin;  // the one that it wears

    void Init();  // collects its skins
    void ChangeSkin(const Ref<SkinEntity>& skin);
    void SaveInit(const Project::Data::WeaponSaveData& row);
    void SaveData();
    void ResetLevel();
    void EquipWeapon(int index);
    void UnEquipWeapon();

    // A talisman that only a talent has given goes with it.
    bool isTaught() const;
    void Teach();
    void Forget();

    bool isSpare() const override { return PermanentEntity::isSpare() && !isTaught(); }
    bool canAddMap() const override { return !isGet(); }
    bool showProgress() const override { return !isGet(); }
    int stationCode() const override;
    void GetIcon(const std::string& type, SpriteAnswer callback) override;
    void GetModel(std::function<void(const Ref<SceneObject>&)> callback) override;
    float GetReward(float count, int editorId, const std::vector<std::string>& match,
                    RewardFlag flag) override;
};
