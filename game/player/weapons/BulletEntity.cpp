#include "game/player/weapons/BulletEntity.h"

#include <cmath>

#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "game/data/DataMgr.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"
#include "game/player/weapons/GameWeaponManager.h"
#include "game/player/weapons/WeaponEntity.h"
#include "game/progression/BagManager.h"

using Project::Data::BulletData;
using Project::Data::TongYong;
using Project::Data::WeaponData;

static BulletData BulletRowOf(int propId) {
    auto row = DataMgr::Instance().GetSqlService<BulletData>().Where(
        [=](auto& one) { return one.propId == propId; });
    return row.value_or(BulletData());
}

BulletEntity::BulletEntity(Project::Data::PropData row)
    : PermanentEntity(std::move(row)), bulletData(BulletRowOf(dbData.ID)) {}

Ref<Weapon> BulletEntity::weapon() const {
    if (!Player::player || !Player::player->weaponManager || bulletType() == BulletType::None) return {};
    for (auto& one : Player::player->weaponManager->weaponList)
        if (one && one->bulletType() == bulletType()) return one;
    return {};
}

int BulletEntity::bagCount() const {
    return BagManager::GetBagItemNum(dbData.ID);
}

int BulletEntity::maxCount() const {
    if (auto held = weapon()) return int(std::nearbyint(float(held->weaponAttribute.bulletBag)));
    auto row = DataMgr::Instance().GetSqlService<WeaponData>().Where(
        [this](auto& one) { return one.ammoType && one.ammoType == bulletData.type; });
    return row ? ExtendUtil::ToInt(row->bulletBag) : 0;
}

int BulletEntity::GetAllBulletCount() const {
    auto held = weapon();
    return bagCount() + (held && held->entity && held->entity->isGet() ? held->bulletCount : 0);
}

float BulletEntity::GetReward(float count, int editorId, const std::vector<std::string>& match,
                              RewardFlag flag) {
    constexpr int ownText = 33015;
    float room = float(std::max(maxCount() - bagCount(), 0));
    float granted = PermanentEntity::GetReward(std::min(count, room), editorId, match, flag);
    if (granted < 0.9f) {
        auto row = DataMgr::Instance().GetSqlService<TongYong>().WhereID(ownText);
        bool isOther = row && ExtendUtil::ToInt(row->lockID) == dbData.ID;
        CommonPopup::Ask(isOther ? "723" : "704");
        return granted;
    }
    if (auto& level = BattleController::ctrlProcedure(); level && level->isStartFight)
        BattleController::Save();
    onBulletCountChanged(Ref<BulletEntity>(this), int(granted));
    return granted;
}

int BulletEntity::OwnBullet(BulletCreatType type, int count) {
    if (type == BulletCreatType::Group) count *= bulletData.createCount;
    return int(GetReward(float(std::min(count, maxCount())), RewardFlag::NoAudio));
}

int BulletEntity::OwnBullet(BulletType bullet, BulletCreatType type, int count) {
    auto level = BattleController::GetCtrl<BulletCtrl>();
    auto item = level ? level->GetBullet(bullet) : Ref<BulletEntity>();
    return item ? item->OwnBullet(type, count) : 0;
}

int BulletEntity::Get(int needCount) {
    int taken = BagManager::ConsumeItem(dbData.ID, needCount);
    onBulletCountChanged(Ref<BulletEntity>(this), -taken);
    BattleController::Save();
    return taken;
}

std::string BulletEntity::GetText(const std::string& type) {
    return type == "connotGet" ? Language::GetContent("1912") : PermanentEntity::GetText(type);
}

void BulletCtrl::InitBullet() {
    initBullet = nullptr;
    bulletList.clear();
    for (auto& entity : PropEntity::entityList)
        if (auto bullet = entity.As<BulletEntity>()) bulletList.push_back(bullet);
    BattleController::NextFinishAction("initBullet");
}

Ref<BulletEntity> BulletCtrl::GetBullet(BulletType type) const {
    for (auto& bullet : bulletList)
        if (bullet->bulletType() == type) return bullet;
    return {};
}
