#include "game/player/weapons/WeaponEntity.h"

#include "framework/core/events/Announce.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/SpriteLoader.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/DataMgr.h"
#include "game/flow/BattleController.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/player/weapons/WeaponModel.h"
#include "game/progression/BagManager.h"

using Project::Data::SkinData;
using Project::Data::WeaponData;
using Project::Data::WeaponSaveData;

// One that only begins saves itself when it stands.
static void SaveLevel() {
    auto& procedure = BattleController::ctrlProcedure();
    if (procedure && procedure->isStartFight) BattleController::Save();
}

static WeaponData RowOf(int propId) {
    auto row = DataMgr::Instance().GetSqlService<WeaponData>().Where(
        [&](auto& one) { return one.propId == propId; });
    return row.value_or(WeaponData());
}

WeaponEntity::WeaponEntity(Project::Data::PropData row)
    : PermanentEntity(std::move(row)), weaponData(RowOf(dbData.ID)) {}

void WeaponEntity::Init() {
    weaponSkins.clear();
    for (auto& row : DataMgr::Instance().GetSqlService<SkinData>().tableList()) {
        if (row.weaponID != weaponData.ID) continue;
        auto& skin = WeaponManager::allSkins.at(row.ID);
        skin->PreloadMat();
        skin->weaponEntity = Ref<WeaponEntity>(this);
        weaponSkins.push_back(skin);
    }
    auto worn = std::find_if(weaponSkins.begin(), weaponSkins.end(), [](auto& skin) {
        return skin->collectionStation == SkinEntity::SkinStation::Equip;
    });
    if (!weaponSkins.empty()) equipSkin = worn != weaponSkins.end() ? *worn : weaponSkins.front();
}

void WeaponEntity::ChangeSkin(const Ref<SkinEntity>& skin) {
    if (skin == equipSkin) return;
    DataMgr::Instance().Together([&] {
        if (equipSkin) equipSkin->Unload();
        skin->Equip();
    });
    equipSkin = skin;
    EventCenter::Dispatch(Events::ChangeWeaponSkin, Ref<WeaponEntity>(this));
}

void WeaponEntity::SaveInit(const WeaponSaveData& row) {
    level = std::max(row.level, 0);
    isEquip = row.equipIndex >= 0;
    equipIndex = lastEquipIndex = std::max(row.equipIndex, -1);
}

void WeaponEntity::SaveData() {
    auto& saved = DataMgr::Instance().GetSqlService<WeaponSaveData>();
    auto isOwn = [id = weaponData.ID](auto& one) { return one.weaponID == id; };
    if (saved.Where(isOwn)) return saved.UpdateAll(isOwn, {"level", "equipIndex"}, {level, equipIndex});
    WeaponSaveData row;
    row.weaponID = weaponData.ID;
    row.level = level;
    row.equipIndex = equipIndex;
    saved.Insert(row);
}

void WeaponEntity::ResetLevel() {
    level = 0;
    SaveData();
    resetLevel();
}

void WeaponEntity::EquipWeapon(int index) {
    equipIndex = lastEquipIndex = index;
    isEquip = true;
    Announce(Events::WeaponEquipChange);
    SaveData();
}

void WeaponEntity::UnEquipWeapon() {
    isEquip = false;
    equipIndex = -1;
    SaveData();
}

static std::vector<Ref<BagItem>> Entries(const WeaponEntity& weapon) {
    std::vector<Ref<BagItem>> entries;
    for (auto& one : BagManager::bagList)
        if (one->entity.Get() == &weapon) entries.push_back(one);
    return entries;
}

bool WeaponEntity::isTaught() const {
    auto entries = Entries(*this);
    return isGet() && !entries.empty() && std::all_of(entries.begin(), entries.end(), [](auto& one) {
               return one->editorId == BagItem::taught;
           });
}

void WeaponEntity::Teach() {
    if (!isGet()) return void(GetReward(1, BagItem::taught, {}, RewardFlag::NoAudio));
    // Older saves don't tell it from one that somebody gave, but from one that lay in a level.
    auto entries = Entries(*this);
    if (entries.size() != 1 || entries[0]->editorId != 0) return;
    BagManager::ConsumeItem(entries[0], 1);
    BagManager::PutToBag(this, 1, BagItem::taught, {}, PutBagFlag::NotPizoZi);
}

void WeaponEntity::Forget() {
    SetStation(CollectionStation::UnGet);
    for (auto& entry : Entries(*this)) BagManager::ConsumeItem(entry, entry->count);
    SaveLevel();
}

int WeaponEntity::stationCode() const {
    constexpr int always = 23006;  // is offered again and again
    return weaponData.ID != always && isGet();
}

void WeaponEntity::GetIcon(const std::string& type, SpriteAnswer callback) {
    if (type == "Collection")
        return SpriteLoader::LoadIcon(weaponData.WarehouseIcon, std::move(callback), true);
    PermanentEntity::GetIcon(type, std::move(callback));
}

// In the skin that it wears.
void WeaponEntity::GetModel(std::function<void(const Ref<SceneObject>&)> callback) {
    PermanentEntity::GetModel([id = weaponData.ID, callback = std::move(callback)](auto& model) {
        if (auto look = model ? model->template GetComponent<WeaponModelShow>() : Ref<WeaponModelShow>())
            look->weaponID = id;
        callback(model);
    });
}

// Where a place is free, a new sword is carried at once.
float WeaponEntity::GetReward(float count, int editorId, const std::vector<std::string>& match,
                              RewardFlag flag) {
    float granted = 0;
    DataMgr::Instance().Together([&] {
        granted = PermanentEntity::GetReward(count, editorId, match, flag);
        if (isSword() && isGet() && !isEquip) WeaponManager::EquipWeapon(weaponData.ID);
    });
    AnalyticsEvent::SendEvent(AnalyticsType::GetWeapon, std::to_string(weaponData.ID), false);
    SaveLevel();
    return granted;
}
