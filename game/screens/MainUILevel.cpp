#include "game/screens/MainUILevel.h"

#include "framework/core/objects/ExtendObjects.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/FontSetting.h"
#include "framework/ui/Language.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"
#include "game/progression/AdsWait.h"
#include "game/progression/BagManager.h"
#include "game/progression/Offer.h"

void LevelItem::Show() {
    title->text = mission->GetText(Mission::Title);
    des->text = mission->des();
    time->sceneObject().parent()->SetActive(mission->isComplete());
    startBtn->OnActive(mission->station() > CommonStation::Unlocked);
    startBtn->interactable = mission->exists();
    if (mission->station() == CommonStation::Locked) return;  // as in the template

    float best = mission->time();
    time->text = ExtendUtil::ToTimeShow(best, Language::GetContent(best >= 3600 ? "2008" : "2009"));
    for (auto& icon : lockIcons) icon->SetActive(false);
    ExtendUtil::SetAlpha(*levelIcon, 1);
    unlockBtn->OnActive(mission->station() == CommonStation::Unlocked);
    auto offer = mission->unlockIap().As<RewardBag>();
    bool isWatched = offer && offer->iapState() == IapState::Normal;
    unlockBtn->sceneObject().GetComponentInChildren<Label>(true)->SetKey(isWatched ? "3240" : "3114");
    AdsWait::On(*unlockBtn, isWatched);
}

void LevelItem::Open() {
    for (auto& icon : lockIcons) icon->SetActive(false);
    ExtendUtil::SetAlpha(*levelIcon, 1);
    startBtn->OnActive(true);
    unlockBtn->OnActive(false);
}

void MainUILevel::OnCreated() {
    for (int i = 0; i < int(levelItems.size()); i++) {
        auto& item = *levelItems[size_t(i)];
        item.btn->AddListener({this, &MainUILevel::SeleceLevel}, i);
        item.startBtn->AddListener({this, &MainUILevel::EnterLevel}, i);
        item.unlockBtn->AddListener({this, &MainUILevel::UnlockLevel}, i);
        item.lockTipBtn->AddListener({this, &MainUILevel::OnLockTipBtn}, i);
        item.mission = Mission::Find(item.missionID);
        item.sceneObject().SetActive(bool(item.mission));
    }
}

void MainUILevel::OnEnabled() {
    int next = 0;  // the latest that can be played, or opened, and was never finished
    for (int i = 0; i < int(levelItems.size()); i++) {
        auto& mission = levelItems[size_t(i)]->mission;
        if (!mission) continue;
        levelItems[size_t(i)]->Show();
        if (mission->station() > CommonStation::Locked && !mission->isComplete()) next = i;
    }
    SeleceLevel(next);
}

void MainUILevel::SeleceLevel(int i) {
    if (levelItems.empty()) return;
    auto show = [this](bool chosen) {
        auto& item = *levelItems.at(size_t(index));
        item.selectObj->SetActive(chosen);
        item.btn->isSelected(chosen);
    };
    show(false);
    index = i;
    show(true);
}

// A night that isn't kept takes the place of no other.
void MainUILevel::EnterLevel(int) {
    auto& mission = levelItems.at(size_t(index))->mission;
    auto enter = [mission] { Enter(mission); };
    mission->gameMode() == GameMode::Black ? enter() : BeginAnew(enter);
}

void MainUILevel::BeginAnew(const std::function<void()>& enter) {
    if (!SaveStore::hasSave()) return enter();
    auto confirmed = [enter] {
        SaveStore::DeleteFile(false);
        enter();
    };
    CommonPopup::Confirm("1809", confirmed);
}

void MainUILevel::Enter(const Ref<Mission>& mission) {
    BattleController::EnterBattle(mission, EnterNodeType::Restart);
    BagManager::NewGame();
}

void MainUILevel::OnLockTipBtn(int i) {
    auto station = levelItems.at(size_t(i))->mission->station();
    if (station == CommonStation::Unlocked) UnlockLevel(i);
    if (station == CommonStation::Locked) CommonPopup::Ask(std::to_string(1821 + i));
}

void MainUILevel::UnlockLevel(int i) {
    auto& mission = levelItems.at(size_t(i))->mission;
    auto open = [=, self = Ref<MainUILevel>(this)] {
        if (!self) return;
        self->levelItems.at(size_t(i))->Open();
        self->SeleceLevel(i);  // only the chosen one has a way in
    };
    if (auto offer = mission->unlockIap().As<RewardBag>())
        Offer::Ask(offer, [=](auto&) { open(); });
    else if (mission->GetReward(1, RewardFlag::None) > 0)  // without an offer it is free
        open();
}
