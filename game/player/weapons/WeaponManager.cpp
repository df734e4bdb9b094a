#include "game/player/weapons/WeaponManager.h"

#include <algorithm>

#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/run/EndOfRun.h"
#include "framework/core/run/GameDebug.h"
#include "framework/ui/Language.h"
#include "game/data/DataMgr.h"
#include "game/flow/BattleController.h"
#include "game/flow/Mission.h"
#include "game/player/Player.h"
#include "game/progression/MoneyInfo.h"

using namespace Project::Data;

template <class Row>
static std::vector<Row> Rows() {
    return DataMgr::Instance().GetSqlService<Row>().tableList();
}

static void ReadWeapons() {
    for (auto& row : Rows<WeaponData>()) {
        auto entity = PropEntity::GetEntity(row.propId).As<WeaponEntity>();
        if (!entity) {
            Log::Error("the weapon ", row.ID, " has no item: ", row.propId);
            continue;
        }
        WeaponManager::weaponAllEntitys[row.ID] = entity;
        WeaponManager::weaponAllPartDataDic[row.ID];  // also of who has no steps
        entity->Init();
    }
}

static void ReadForgeSteps() {
    auto& all = WeaponManager::weaponAllPartDataDic;
    for (auto& row : Rows<WeaponPartData>())
        all[row.weaponID].push_back({row, AttributeHelper::GetAttributeByType(row).base});
    for (auto& [id, steps] : all)
        std::stable_sort(steps.begin(), steps.end(),
                         [](auto& a, auto& b) { return a.data.level < b.data.level; });
}

static void ReadSaves() {
    auto& slots = WeaponManager::weaponEquipSlots;
    for (auto& row : Rows<WeaponSaveData>()) {
        auto entity = WeaponManager::Find(row.weaponID);
        if (!entity) continue;
        entity->SaveInit(row);
        if (!entity->isEquip) continue;
        if (row.equipIndex < int(slots.size()))
            slots[size_t(row.equipIndex)].weaponID = row.weaponID;
        else
            GameDebug::LogError("武器初始化错误：武器装备位置超出武器槽限制");
    }
}

void WeaponManager::Init(const Pin<AsyncLoadProcess>&) {
    auto clear = [] {
        weaponAllEntitys.clear();
        weaponAllPartDataDic.clear();
        allSkins.clear();
        weaponEquipSlots = {};
        attributeLanguage = nullptr;
    };
    clear();
    EndOfRun::Add(clear);
    for (auto& row : Rows<SkinData>()) allSkins[row.ID] = New<SkinEntity>(row);
    ReadWeapons();
    ReadForgeSteps();
    ReadSaves();
    AssetLoad::LoadAsset<AttributeLanguage>("Config/AttributeLanguage.asset",
                                            [](auto& names) { attributeLanguage = names; });
}

Ref<WeaponEntity> WeaponManager::Find(int id) {
    auto found = weaponAllEntitys.find(id);
    return found == weaponAllEntitys.end() ? Ref<WeaponEntity>() : found->second;
}

// Only the main levels are played with what is forged.
void WeaponManager::UpgradeWeapon(int id, int up) {
    auto mission = BattleController::GetCurMission();
    auto entity = Find(id);
    if (!entity || (mission && mission->gameMode() != GameMode::Main)) return;
    entity->level += up;
    entity->SaveData();
    EventCenter::Dispatch(Events::OnWeaponUpgrade, id, up);
}

void WeaponManager::Place(int index, int id) {
    weaponEquipSlots[size_t(index)].weaponID = id;
    Find(id)->EquipWeapon(index);
}

bool WeaponManager::EquipWeapon(int id) {
    if (!Find(id)) return false;
    for (size_t i = 0; i < weaponEquipSlots.size(); i++)
        if (weaponEquipSlots[i].weaponID == 0) {
            Place(int(i), id);
            return true;
        }
    return false;
}

bool WeaponManager::ChangeEquipWeapon(int index, int id) {
    if (index < 0 || index >= int(weaponEquipSlots.size())) {
        GameDebug::LogError("切换装备武器错误：超出武器槽范围");
        return false;
    }
    if (!Find(id)) return false;
    DataMgr::Instance().Together([&] {
        if (auto former = Find(weaponEquipSlots[size_t(index)].weaponID)) former->UnEquipWeapon();
        Place(index, id);
    });
    EventCenter::Dispatch(Events::OnChangeEquipWeapon);
    return true;
}

std::string WeaponManager::GetAttName(const Weapon& weapon, const std::string& name) {
    auto key = attributeLanguage ? attributeLanguage->GetAttKey(name, int(weapon.weaponType)) : "";
    return key.empty() ? "" : Language::GetContent(key);
}

bool WeaponManager::GetWeaponEnoughUpGradeStatus() {
    auto sword = Player::player ? Player::player->weaponManager->cSwordWeapon : Ref<Weapon>();
    auto entity = sword ? Find(sword->weaponID) : Ref<WeaponEntity>();
    if (!entity) return false;
    auto& parts = weaponAllPartDataDic[sword->weaponID];
    if (entity->level >= int(parts.size())) return false;
    auto& next = parts[size_t(entity->level)].data;
    auto money = MoneyInfo::GetMoneyEntity(MoneyInfo::ConvertType(next.costType));
    return money && money->HasEnoughMoney(next.cost);
}
