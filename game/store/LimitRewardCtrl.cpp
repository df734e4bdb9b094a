#include "game/store/LimitRewardCtrl.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/ui/UIController.h"
#include "framework/ui/UIViewBase.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"
#include "game/player/weapons/GameWeaponManager.h"
#include "game/progression/BagManager.h"

void CommonLimitRewardBag::OnUpdate() {
    exitTime += TimeHelper::unscaledDeltaTimeIgnorePause();
    if (remainTime() <= 0) hasShow = true;
}

void CommonLimitRewardBag::GetReward(Iap::Answer callback, IapRewardFlag flag) {
    auto answer = [=, self = Ref<CommonLimitRewardBag>(this)](const Pin<IapResult>& result) {
        if (callback) callback(result);
        if (self && result->isSuccess()) self->hasShow = true;
    };
    RewardBag::GetReward(answer, flag);
}

bool BulletRewardBag::IsWanted() {
    auto shot = PropEntity::GetEntity(20012);
    if (!shot || shot->stationCode() != 0 || BagManager::HaveBullet() || !Player::player) return false;
    auto& own = Player::player->weaponManager->ownWeapon;
    return std::none_of(own.begin(), own.end(), [](auto& weapon) { return weapon->bulletCount > 0; });
}

bool LifeRewardBag::IsWanted() {
    return BagManager::GetBagItemNum(20032) == 0;
}

bool EnergyRewardBag::IsWanted() {
    return Player::player && Player::player->energy <= minEnergy;
}

bool ScreenRewardBag::IsWanted() {
    auto shown = UIController::currentUI();
    if (!shown || shown->m_winName != screen || !shown->viewBase()) return false;
    std::string key = "Limit" + std::to_string(dbData().ID);
    if (shown->viewBase()->model.time < stopTime || TimeHelper::today() <= LocalFileMgr::GetDateTime(key))
        return false;
    LocalFileMgr::SetDateTime(key, TimeHelper::today());
    return true;
}

WeaponUpdateRewardBag::WeaponUpdateRewardBag(const Ref<Iap>& iap) : ScreenRewardBag(iap, "WeaponUpgradeUI") {
    EventCenter::Register(Events::OnWeaponUpgrade, {this, &WeaponUpdateRewardBag::OnWeaponUpgrade});
}
bool WeaponUpdateRewardBag::IsWanted() {
    auto shown = UIController::currentUI();
    if (!shown || shown->m_winName != "WeaponUpgradeUI") isUpdate = false;
    return !isUpdate && ScreenRewardBag::IsWanted();
}

void LimitRewardCtrl::reward(Pin<CommonLimitRewardBag> value) {
    current = std::move(value);
    if (!current) enterUI = false;
    EventCenter::Dispatch(Events::LimitReward, current != nullptr);
    onSwitchStation();
}

void LimitRewardCtrl::LoadLimit() {
    BattleController::NextFinishAction("LimitRewardCtrl");
    loadLimit = nullptr;
}

void LimitRewardCtrl::OnUpdate() {
    auto& level = BattleController::ctrlProcedure();
    if (!level || !level->isStartFight) return;
    if (current) {
        if (!enterUI) return;
        if (current->isActive()) return current->OnUpdate();
        return reward(nullptr);
    }
    for (auto& offer : limitReward) {
        offer->TryTrigger();
        if (offer->isActive()) return reward(offer);
    }
}
