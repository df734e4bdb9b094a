#include "game/screens/LanternUI.h"

#include "framework/core/events/EventKeys.h"
#include "framework/data/Channel.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/UIController.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/growth/alchemy/AlchemyCtrl.h"
#include "game/player/Player.h"
#include "game/player/SpecialBuffCtrl.h"
#include "game/player/gifts/GiftCtrl.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/progression/MoneyInfo.h"
#include "game/store/LotteryCtrl.h"

static bool CanMakePills() {
    auto furnace = BattleController::GetCtrl<AlchemyCtrl>();
    return furnace && furnace->GetMakeAlchemyState();
}

static bool CanLearn() {
    auto talents = BattleController::GetCtrl<GiftCtrl>();
    return talents && talents->GetGiftCanLearnState();
}

static bool HasFoundSword() {
    auto& all = WeaponManager::weaponAllEntitys;
    return std::any_of(all.begin(), all.end(), [](auto& entry) {
        auto& weapon = *entry.second;
        return weapon.isSword() && weapon.isGet() && !weapon.weaponData.fromStart;
    });
}

bool LanternUI::IsForgeLit() {
    constexpr int souls = 100;
    return AboveFlow::completeTeaching(TeachingName::WeaponUpgradeTeaching) ||
           (HasFoundSword() && MoneyInfo::GetMoneyEntity(MoneyType::Soul)->HasEnoughMoney(souls));
}

static bool CanForge() {
    return LanternUI::IsForgeLit() && WeaponManager::GetWeaponEnoughUpGradeStatus();
}

std::vector<std::string> LanternUI::Waiting() {
    std::vector<std::string> names;
    if (CanLearn()) names.push_back(Language::GetContent("1400"));
    if (CanForge()) names.push_back(Language::GetContent("3913"));
    if (CanMakePills()) names.push_back(Language::GetContent("3912"));
    return names;
}

void LanternUI::OnChildStart() {
    auto opens = [](const Ref<LanternEntry>& entry, const char* screen) {
        entry->AddListener([screen] { UIController::Open(screen, UITweenType::None); });
    };
    opens(Meditation_Btn, "MeditationUI");
    opens(Alchemy_Btn, "AlchemyUI");
    opens(Talent_Btn, "GiftUI");
    Forge_Btn->AddListener({this, &LanternUI::OpenForgeUI});
    SwordBurial_Btn->AddListener({this, &LanternUI::OpenSwordBurial});
    for (auto& name : englishNameObj) name->SetActive(!Channel::isChina());
}

void LanternUI::OpenSwordBurial() {
    if (SwordBurial_Btn->lock->activeSelf())
        return CommonPopup::Ask(LotteryCtrl::UnEnoughDraw(1) ? "3947" : "3940");
    UIController::Open("LotteryUI", UITweenType::None);
}

void LanternUI::OpenForgeUI() {
    if (Forge_Btn->lock->activeSelf()) return CommonPopup::Ask(HasFoundSword() ? "3948" : "3941");
    UIController::Open("WeaponUpgradeSelectUI", UITweenType::None);
}

// It is uncovered again whenever one comes back from one of its screens.
void LanternUI::Refresh(const Args& args) {
    if (!args.empty()) lantern = args[0].As<Ref<PropsBase>>().As<FuHuoDengLongProp>();
    if (Player::player) Player::player->ClosePlayerCamera();
    if (lantern) lantern->ShowRestView(true);
    stage->SetActive(!lantern);

    Meditation_Btn->Show(true, SpecialBuffCtrl::GetSpaceBuffState());
    Alchemy_Btn->Show(true, CanMakePills());
    Talent_Btn->Show(true, CanLearn());
    RefreshSwordBurialUnlock(false);
    RefreshForgeUnlock(false);
}

void LanternUI::RefreshSwordBurialUnlock(bool forceOpen) {
    bool isTaught = AboveFlow::completeTeaching(TeachingName::WeaponRandomTeaching);
    SwordBurial_Btn->Show(forceOpen || isTaught, isTaught && LotteryCtrl::UnEnoughDraw(1));
}

void LanternUI::RefreshForgeUnlock(bool forceOpen) {
    Forge_Btn->Show(forceOpen || IsForgeLit(), CanForge());
}

void LanternUI::OnExit(const Args& args) {
    EventCenter::Dispatch(Events::piao, "2336");
    UIViewBase::OnExit(args);
}

void LanternUI::OnOpenStart() {
    BattleController::Pause(winName);
}

void LanternUI::OnCloseStart() {
    BattleController::Continue(winName);
    if (Player::player) Player::player->OpenPlayerCamera();
}

void LanternUI::OnDisabled() {
    if (lantern) lantern->ShowRestView(false);
}
