#include "game/props/finds/DropBag.h"

#include "framework/core/loading/AssetLoad.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/Language.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleController.h"
#include "game/progression/MoneyInfo.h"
#include "game/props/LookPoint.h"
#include "game/props/PropsCtrl.h"
#include "game/props/finds/DropCtrl.h"

void DropBag::SetDrop(const Pin<Drop>& one) {
    drop = one;
    isGetReward = false;
    if (auto kept = BattleController::GetCtrl<DropCtrl>()) kept->Lay(*this);
    if (auto item = drop->reward.As<PropEntity>())
        for (int grade = 0; grade < int(bloom.size()); grade++)
            bloom[grade]->SetActive(grade == item->dbData.Grade);
    lookpoint->Init(Ref<InteractiveObject>(this));
}

bool DropBag::canInteractive() const {
    return drop && !drop->reward.As<SoulInfo>();
}
InterActiveStyle DropBag::interactiveStyle() const {
    return canInteractive() ? InterActiveStyle::Handle : InterActiveStyle::None;
}
std::string DropBag::tips() const {
    return tipsKey.empty() ? "" : Language::GetContent(tipsKey);
}
std::string DropBag::deed() const {
    auto item = drop ? drop->reward.As<PropEntity>() : nullptr;
    return item ? item->GetText("Title") : InteractiveObject::deed();
}
std::string DropBag::interactiveTips() const {
    return interactiveTipsKey.empty() ? "" : Language::GetContent(interactiveTipsKey);
}

static bool ShowsPopup(const PropEntity& item) {
    if (item.dropType == DropType::AlwaysShow || item.dropType == DropType::AlwaysShowAndPopup) return true;
    auto props = BattleController::GetCtrl<PropsCtrl>();
    if (item.dropType != DropType::FirstShow || !props || props->IsPopuped(item.dbData.ID)) return false;
    props->PopupedMark(item.dbData.ID);
    return true;
}

static void Take(DropBag& bag) {
    if (std::exchange(bag.isGetReward, true)) return;
    AudioManager::Play(bag.canInteractive() ? "Pick_up" : "Souls", bag.transform().position());
    bag.drop->GetReward();
    AssetLoad::Destroy(bag.sceneObject());
}

bool DropBag::Interactive(bool) {
    if (!drop || isGetReward) return true;
    if (auto item = drop->reward.As<PropEntity>(); item && ShowsPopup(*item))
        UIController::Open("BagInteractiveUI", UITweenType::None, {drop});
    Take(*this);
    return true;
}

// Once the level is won nobody can pick anything up: it comes by itself, as souls always do.
void DropBag::OnFrame() {
    auto& level = BattleController::ctrlProcedure();
    if (drop && (!canInteractive() || (level && level->isResult))) Take(*this);
}

void DropBag::OnDisabled() {
    if (auto kept = BattleController::GetCtrl<DropCtrl>()) std::erase(kept->drops, Ref<DropBag>(this));
    for (auto& light : bloom)
        if (light) light->SetActive(false);
}
