/*
 * Finds a weapon's next part, sells it, and gives the cost back for an advertisement. A weapon's
 * level counts the parts already bought, so it is also the index of the next one: at level 2 of 5,
 * Next gives parts[2], and Refund adds the costs of parts[0] and parts[1]. Upgrade checks the
 * purse before it touches the level.
 */
#include "game/growth/forge/Forge.h"

#include "framework/core/events/EventKeys.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/DataMgr.h"
#include "game/progression/MoneyInfo.h"
#include "game/progression/Offer.h"

static const std::vector<WeaponPart>& PartsOf(const WeaponEntity& weapon) {
    return WeaponManager::weaponAllPartDataDic[weapon.weaponData.ID];
}

const WeaponPart* Forge::Next(const WeaponEntity& weapon) {
    auto& parts = PartsOf(weapon);
    return weapon.level < int(parts.size()) ? &parts[size_t(weapon.level)] : nullptr;
}

bool Forge::Upgrade(const Ref<WeaponEntity>& weapon) {
    auto* part = Next(*weapon);
    if (!part) return false;
    std::vector<Cost> price{{MoneyInfo::ConvertType(part->data.costType), part->data.cost}};
    Ref<MoneyInfo> lack;
    if (!MoneyInfo::Enough(price, lack)) {
        if (lack) MoneyInfo::ShowLackMoney(lack->moneyType());
        return false;
    }
    // Not every level lets weapons be forged: only what was done is paid.
    int before = weapon->level, partId = part->data.ID;
    DataMgr::Instance().Together([&] {
        WeaponManager::UpgradeWeapon(weapon->weaponData.ID, 1);
        if (weapon->level > before) MoneyInfo::Spend(MoneySpendFlag::NotToShop, price);
    });
    if (weapon->level == before) return false;
    AnalyticsEvent::SendEvent(AnalyticsType::WeaponUpdate, std::to_string(partId), false);
    return true;
}

int Forge::Refund(const WeaponEntity& weapon) {
    auto& parts = PartsOf(weapon);
    int souls = 0;
    // The smaller number is taken so that a level above the number of parts doesn't read past
    // their end.
    for (int i = 0; i < std::min(weapon.level, int(parts.size())); i++) souls += parts[size_t(i)].data.cost;
    return souls;
}

void Forge::Reset(const Ref<WeaponEntity>& weapon, std::function<void()> done) {
    // At level 0 there is nothing to give back, and done isn't called.
    if (weapon->level == 0) return;
    // The refund is counted here, before the deed calls ResetLevel.
    Offer::Ask({.id = resetOffer,
                .times = float(Refund(*weapon)),
                .deed = [weapon] { weapon->ResetLevel(); },
                .flags = IapRewardFlag::NoRecord | IapRewardFlag::NoPiaoZi | IapRewardFlag::NoDouble},
               [=](auto&) {
                   if (weapon->isTalisman()) EventCenter::Dispatch(Events::WeaponResetTypeSymbol);
                   done();
               });
}
