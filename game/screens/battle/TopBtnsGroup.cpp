/*
 * Runs the group of buttons that open other screens from the battle. ShowButtons switches on those
 * whose lesson or possession allows it, then RefeshGridPos packs the active ones into a grid.
 * Events for lessons, rewards, map nodes and empty weapons lead into these two or light the tips,
 * and OnFrame lays the grid out again when the kind of input changes. Whoever changes which
 * buttons are active must call RefeshGridPos afterwards, or gaps and overlaps remain.
 */
#include "game/screens/battle/TopBtnsGroup.h"

#include "framework/core/events/EventKeys.h"
#include "framework/ui/UIController.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/growth/tasks/Achievements.h"
#include "game/player/artifacts/FaqiCtrl.h"
#include "game/progression/BagManager.h"
#include "game/progression/Commercialize.h"
#include "game/props/map/MapUI.h"
#include "game/screens/battle/BattleControl.h"
#include "game/screens/battle/NewMark.h"
#include "game/store/LimitRewardCtrl.h"
#include "game/store/StoreOffer.h"

static constexpr float keyHeight = 36;

static void Open(const char* screen) {
    UIController::Open(screen, UITweenType::None);
}

void TopBtnsGroup::OnEnabled() {
    taskRedpoint->SetTarget(AchievementManager::Instance().Dots());
    BagManager::SetRedPoint(bagRedPoint);
    // The artifacts may be absent; the dot then keeps whatever target it had.
    if (auto artifacts = FaqiCtrl::Get()) upgradeRedPoint->SetTarget(artifacts->Dots());
    shopRedPoint->SetActive(StoreOffer::IsGiftWaiting());
    ShowButtons();
}

void TopBtnsGroup::OnStart() {
    faqiBtn->AddListener({this, &TopBtnsGroup::OnFaqiBtn});
    setBtn->AddListener({this, &TopBtnsGroup::OnSetBtn});
    bagBtn->AddListener([] { Open("BagUI"); });
    storeBtn->AddListener([] { Commercialize::OpenStore(); });
    taskBtn->AddListener([] { Open("AchievementUI"); });
    mapBtn->AddListener({this, &TopBtnsGroup::OnMapBtn});
    rewardBtn->AddListener({this, &TopBtnsGroup::OnRewardBtn});
    lanternBtn->AddListener([] { Open("MonsterAtlasUI"); });
    EventCenter::Register(Events::LimitReward, {this, &TopBtnsGroup::LimiRewardChange});
    EventCenter::Register(Events::GameTeachStart, {this, &TopBtnsGroup::OnTeachingStart});
    EventCenter::Register(Events::GameTeachComplete, {this, &TopBtnsGroup::OnTeachingComplete});
    EventCenter::Register(Events::AllWeaponEmpty, {this, &TopBtnsGroup::OnAllWeaponEmpty});
    EventCenter::Register(Events::OnNodeEnter, {this, &TopBtnsGroup::OnNextNode});
    shopRedPoint->SetActive(StoreOffer::IsGiftWaiting());
    NewMark::Recall(*mapTip);
    ShowButtons();
}

// They only ever come; a screen that this build lacks has no token.
void TopBtnsGroup::ShowButtons() {
    using enum TeachingName;
    auto& taught = AboveFlow::completeTeaching;
    // A false condition leaves the button as it is, so one switched on elsewhere, such as the bag
    // at the start of its lesson, is not taken away here.
    auto show = [](const Ref<UIBtnBase>& button, const char* screen, bool wanted) {
        if (wanted && UIController::Get(screen)->exists()) button->OnActive(true);
    };
    auto offers = BattleController::GetCtrl<LimitRewardCtrl>();
    auto artifacts = FaqiCtrl::Get();
    show(rewardBtn, "LimitRewardUI", offers && offers->reward() && taught(WeaponRandomTeaching));
    show(faqiBtn, "FaqiUI", artifacts && !artifacts->GetAllFaqiIsGetted().empty());
    show(bagBtn, "BagUI", taught(WeaponRandomTeaching) || taught(BagTeaching));
    show(mapBtn, "MapUI", taught(PoPoAnim));
    show(lanternBtn, "MonsterAtlasUI", taught(AssTeaching));
    show(storeBtn, Commercialize::Store(), taught(RangedAttackTeaching));
    show(taskBtn, "AchievementUI", taught(RangedAttackTeaching));
    RefeshGridPos();
}

// What has no key of its own is pressed while the weapons are chosen, and says so.
void TopBtnsGroup::RefeshGridPos() {
    // With the default spacing, rows stand 108 apart for touch and 144 apart otherwise.
    float down = PlayerInputCtrl::byTouch() ? spacing : spacing + keyHeight;
    int place = 0;
    // In the order in which one mostly gets them: whoever knows where one is finds it there again.
    for (auto& button : {setBtn, mapBtn, bagBtn, lanternBtn, storeBtn, taskBtn, faqiBtn, rewardBtn}) {
        if (!button->sceneObject().activeSelf()) continue;
        bool hasKey = !PlayerInputCtrl::KeyOf(button->sceneObject().name).empty();
        auto control = button->sceneObject().GetComponent<BattleControl>();
        control->NameKeyOf(hasKey ? "" : "weaponBtn");
        // With four columns, the sixth active button has place 5: column 1 and row 1, so it stands
        // 108 to the right and one row down.
        control->StandAt({spacing * float(place % columns), -down * float(place / columns)});
        place++;
    }
}

void TopBtnsGroup::OnFrame() {
    // The exchange stores the present hands and returns the former ones, so the layout runs once
    // per change and not every frame.
    if (std::exchange(shownFor, PlayerInputCtrl::hands) != PlayerInputCtrl::hands) RefeshGridPos();
}

void TopBtnsGroup::OnFaqiBtn() {
    Open("FaqiUI");
    creatTip->SetActive(false);
}

void TopBtnsGroup::OnSetBtn() {  // not for who is dying: there would be no way back
    if (UIController::canPhysiceback()) UIController::Open("BattleSettingUI", UITweenType::None, {2});
}

void TopBtnsGroup::OnMapBtn() {
    NewMark::Show(*mapTip, false);
    MapUI::TryOpenMap();
}

void TopBtnsGroup::OnRewardBtn() {
    Open("LimitRewardUI");
    rewardTip->SetActive(false);
}

// Here alone a button can also go: shown may be false, and the grid then closes over its place.
void TopBtnsGroup::LimiRewardChange(bool shown) {
    rewardBtn->OnActive(shown);
    if (shown) rewardTip->SetActive(true);
    RefeshGridPos();
}

void TopBtnsGroup::OnNextNode(const Ref<NodeBase>&) {
    NewMark::Show(*mapTip, true);
}

void TopBtnsGroup::OnTeachingStart(TeachingName lesson) {
    // ShowButtons asks for completed lessons, so the bag that these two need while they run is
    // switched on here first. The layout that follows then counts it.
    if (lesson == TeachingName::BagTeaching || lesson == TeachingName::WeaponRandomTeaching)
        bagBtn->OnActive(true);
    ShowButtons();
}
