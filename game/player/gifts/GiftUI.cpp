#include "game/player/gifts/GiftUI.h"

#include "engine/time/Tween.h"
#include "framework/core/events/Announce.h"
#include "framework/core/settings/ConstKey.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/Pictures.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/DataMgr.h"
#include "game/flow/BattleController.h"
#include "game/flow/Palette.h"
#include "game/player/PlayerFigures.h"
#include "game/progression/Commercialize.h"
#include "game/progression/Offer.h"
#include "game/progression/RewardUI.h"

using namespace GameGift;
using Account = Project::Data::PlayerSaveData;

constexpr int refund = 30601;  // the advertisement that gives everything back
constexpr Color notYet = Color::Hex(0x6E6252);

void GiteUIItem::Init(const Ref<Gift>& talent, bool isFirst) {
    gift = talent;
    if (lineObj) lineObj->SetActive(!isFirst);
    Pictures::RevealIcon(talent->dbData.icon, icon, lit);
    Grow(toggle->isOn());
    Refesh();
}

void GiteUIItem::Grow(bool isChosen) {
    auto& plate = icon->sceneObject().parent()->transform();
    plate.localScale(Vector3::one * (isChosen ? 1.2f : 1));
}

void GiteUIItem::Refesh() {
    title->text = Language::GetContent(std::to_string(gift->dbData.title));
    bool owned = gift->station == GiftStation::Owned;
    bool locked = gift->station == GiftStation::Locked || waitUnlock;
    icon->color = title->color = locked ? notYet : Palette::text;
    lit->color = owned ? Palette::gold : icon->color;
    lockIcon->SetActive(locked);
    if (lineObj) lineObj->GetComponent<Image>()->color = owned ? Palette::gold : notYet;
}

// It blazes up and dies away.
static void Flare(CanvasGroup& light, float seconds) {
    light.sceneObject().SetActive(true);
    auto burn = [&light](float t, bool) {
        light.alpha = 1 - t;
        light.transform().localScale(Vector3::one * (0.7f + 0.5f * t));
    };
    Tweens::Kill(light);
    Tweens::Start(seconds, burn).SetEase(Ease::InQuad).Unscaled().Id(light).With(light).OnComplete([&light] {
        light.sceneObject().SetActive(false);
    });
}

void GiteUIItem::Unlock() {
    gift->Unlock();
    waitUnlock = true;
    Refesh();
    OpenLock();
}

// First shines the one that was learned before it.
Method GiteUIItem::OpenLock() {
    co_await Async::WaitforSecondsRealTime(1, this);
    waitUnlock = false;
    Refesh();
    Flare(*unlockEffect, unlockEffectTime);
}

void GiteUIItem::OnStudy() {
    Async::StopAsync(this);
    waitUnlock = false;
    Refesh();
    Flare(*studyEffect, studyEffectTime);
}

void GiteUIItem::OnDisabled() {
    Async::StopAsync(this);
    waitUnlock = false;
    for (auto& effect : {studyEffect, unlockEffect}) {
        if (!effect) continue;  // its fields come after it was made
        Tweens::Kill(*effect);
        effect->sceneObject().SetActive(false);
    }
}

void GiftVideoComponent::Init() {
    constexpr int width = 560, height = 350;  // of the films (tools/films.sh)
    giftPreview->texture = videoPlayer->target = Texture::Create(width, height);
    videoPlayer->onPrepared.Add({this, &GiftVideoComponent::OnPrepared});
}

// The picture lies below the film, and is seen until that is there.
void GiftVideoComponent::Play(const Gift& talent) {
    auto& row = talent.dbData;
    if (std::exchange(mCurrentPlayData, row.ID) == row.ID) return;
    giftPreview->sceneObject().SetActive(false);
    videoPlayer->Stop();
    videoPlayer->address = ConstKey::GetFolder(AssetFolderType::Video) + "/" + row.giftVideo;
    if (!row.giftVideo.empty()) videoPlayer->Prepare();
    Pictures::RevealIcon(row.giftPic, giftImage, giftLit);
}

void GiftVideoComponent::OnPrepared() {
    videoPlayer->Play();
    giftPreview->sceneObject().SetActive(true);
    giftPreview->color.a = 0;
    Tweens::Start(0.25f, [film = giftPreview](float t, bool) { film->color.a = t; })
        .Unscaled()
        .With(*giftPreview);
}

void GiftVideoComponent::OnDisabled() {
    mCurrentPlayData = 0;  // whoever comes back sees it from its beginning
}

void GiftUI::OnChildStart() {
    giftPreview->Init();
    studyBtn->AddListener({this, &GiftUI::OnStudy});
    RestBtn->AddListener({this, &GiftUI::OpenRest});
    RestInterfaceCloseBtn->AddListener({this, &GiftUI::CloseRest});
    RestInterfaceAdsBtn->AddListener({this, &GiftUI::RestBtnOnClick});
    for (int i = 0; i < int(branches.size()); i++)
        branches[size_t(i)]->AddListener({this, &GiftUI::SelectGiftBranch}, i);
    MoneyInfo::onMoneyChanged.Add({this, &GiftUI::OnMoney});
}

// Each level has talents of its own, and the screen outlives it.
void GiftUI::Fill() {
    talents = BattleController::GetCtrl<GiftCtrl>();
    selectGiftItem = nullptr;
    giftUIConfigs.resize(columns.size());
    for (size_t i = 0; i < columns.size(); i++) {
        std::vector<Ref<Gift>> own;
        if (talents)
            for (auto& one : talents->gift)
                if (int(one->branchType) == int(i) + 1) own.push_back(one);
        std::stable_sort(own.begin(), own.end(),
                         [](auto& a, auto& b) { return a->dbData.index < b->dbData.index; });
        if (!own.empty() && own.front()->station == GiftStation::Locked) own.front()->Unlock();
        giftUIConfigs[i].list.Fill(
            columns.at(i), own, [&](GiteUIItem& item, const Ref<Gift>& one, int index) {
                item.Init(one, index == 0);
                item.toggle->AddListener([self = Ref<GiftUI>(this), chosen = Ref<GiteUIItem>(item)](bool on) {
                    chosen->Grow(on);
                    if (on && self) self->SelectGiftItem(chosen);
                });
            });
    }
}

void GiftUI::Refresh(const Args&) {
    if (talents != BattleController::GetCtrl<GiftCtrl>() || giftUIConfigs.empty()) Fill();
    if (model.direction == UIOpenDirection::Backward && selectGiftItem) return GoOn();
    Async::StopAsync(this);
    studyBtn->interactable = true;
    SetRestInterface(false);
    ShowLearned();
    selectBranch = 0;
    branches.at(size_t(selectBranch))->isOn(true);
    SelectGiftBranch(true, selectBranch);
}

// Whoever looked something up elsewhere finds what he was looking at.
void GiftUI::GoOn() {
    for (auto& item : giftUIConfigs[size_t(selectBranch)].items()) item->Refesh();
    SelectGiftItem(selectGiftItem);
}

// Where one could learn something right now.
void GiftUI::ShowDots() {
    auto chakras = MoneyInfo::GetMoneyEntity(MoneyType::Chakras);
    for (size_t i = 0; i < giftUIConfigs.size(); i++) {
        auto& items = giftUIConfigs[i].items();
        auto next = std::find_if(items.begin(), items.end(),
                                 [](auto& item) { return item->gift->station != GiftStation::Owned; });
        if (auto* dot = branches.at(i)->transform().Find("Dot"))
            dot->sceneObject().SetActive(next != items.end() && chakras &&
                                         chakras->HasEnoughMoney((*next)->gift->dbData.cost));
    }
}

// The next one to learn is chosen, or the last when all are learned. What was found lies anywhere among them.
void GiftUI::SelectGiftBranch(bool on, int index) {
    columns.at(size_t(index))->sceneObject().SetActive(on);
    if (!on) return;
    selectBranch = index;
    for (size_t i = 0; i < columns.size(); i++) columns[i]->sceneObject().SetActive(int(i) == index);
    auto& items = giftUIConfigs[size_t(index)].items();
    if (items.empty()) return;
    for (auto& item : items) item->Refesh();
    size_t next = 0;
    while (next + 1 < items.size() && items[next]->gift->station == GiftStation::Owned) next++;
    if (items[next]->gift->station == GiftStation::Locked) items[next]->Unlock();
    items[next]->toggle->isOn(true);
    SelectGiftItem(items[next]);
}

void GiftUI::SelectGiftItem(const Ref<GiteUIItem>& item) {
    selectGiftItem = item;
    auto& row = item->gift->dbData;
    giftName->text = Language::GetContent(std::to_string(row.title));
    giftDes->text = item->gift->Describe();
    giftFigures->text = Figures(*item->gift);
    giftPreview->Play(*item->gift);
    ShowDecision();
}

void GiftUI::ShowDecision() {
    if (!selectGiftItem) return;
    auto& talent = *selectGiftItem->gift;
    auto purse = MoneyInfo::GetMoneyEntity(MoneyInfo::ConvertType(talent.dbData.costType));
    bool owned = talent.station == GiftStation::Owned;
    giftCost->text = std::to_string(talent.dbData.cost);
    bool enough = purse && purse->HasEnoughMoney(talent.dbData.cost);
    giftCost->color = enough ? Palette::ink : Palette::vermilion;
    giftCost->sceneObject().SetActive(!owned);
    costIcon->SetActive(!owned);
    studyBtn->sceneObject().SetActive(talent.station == GiftStation::Running);
    learned->sceneObject().SetActive(talent.station != GiftStation::Running);
    learned->text = Language::GetContent(owned ? "1405" : "1406");
}

// What it adds, as the player's numbers are now and would be then.
std::string GiftUI::Figures(const Gift& talent) const {
    PlayerFigures::Change none, own{{talent.baseAttribute, {}}, {}};
    bool owned = talent.station == GiftStation::Owned;
    return PlayerFigures::Lines(owned ? none - own : none, owned ? none : own);
}

void GiftUI::ShowLearned() {
    bool isPaid = false;
    raderMap->values.clear();
    for (auto& branch : giftUIConfigs) {
        auto& items = branch.items();
        auto owned = std::count_if(items.begin(), items.end(),
                                   [](auto& item) { return item->gift->station == GiftStation::Owned; });
        isPaid = isPaid ||
                 std::any_of(items.begin(), items.end(), [](auto& item) { return item->gift->isLearned; });
        float part = items.empty() ? 0 : float(owned) / float(items.size());
        raderMap->values.push_back(std::clamp(part, 0.1f, 1.0f));
    }
    RestBtn->sceneObject().SetActive(isPaid);
    ShowDots();
}

static void CountSpent(std::function<int(int)> change) {
    auto& accounts = DataMgr::Instance().GetSqlService<Account>();
    auto rows = accounts.tableList();
    if (rows.empty()) return;
    rows.front().giftConsume = change(rows.front().giftConsume);
    accounts.Update(rows.front());
}

static int Spent() {
    auto rows = DataMgr::Instance().GetSqlService<Account>().tableList();
    return rows.empty() ? 0 : rows.front().giftConsume;
}

void GiftUI::OnStudy() {
    if (!selectGiftItem || selectGiftItem->gift->station != GiftStation::Running) return;
    Pin<Gift> talent = selectGiftItem->gift;
    auto& row = talent->dbData;
    bool isPaid = false;
    DataMgr::Instance().Together([&] {
        isPaid =
            MoneyInfo::Spend(MoneySpendFlag::NotToShop, {{MoneyInfo::ConvertType(row.costType), row.cost}});
        if (!isPaid) return;
        CountSpent([&](int spent) { return spent + row.cost; });
        talents->StudyGift(talent);
        Announce(Events::OnStudyGift, Ref<Gift>(talent));
    });
    if (!isPaid) return CommonPopup::Ask("1439");
    AnalyticsEvent::SendEvent(AnalyticsType::GiftStudy, std::to_string(row.ID), false);
    AudioManager::PlayUI("shengji");
    auto item = selectGiftItem;
    SelectGiftBranch(true, selectBranch);
    item->OnStudy();
    ShowLearned();
    AwaitLock();
}

// The next one is chosen at once: who taps twice doesn't buy it, too.
Method GiftUI::AwaitLock() {
    studyBtn->interactable = false;
    co_await Async::WaitforSecondsRealTime(1, this);
    studyBtn->interactable = true;
}

void GiftUI::OnExit(const Args& args) {
    if (RestInterfaceObj->activeSelf()) return CloseRest();
    UIViewBase::OnExit(args);
}

void GiftUI::SetRestInterface(bool show) {
    RestInterfaceObj->SetActive(show);
    if (!show) return;
    RestInterfaceCountText->text = ExtendUtil::Format(Language::GetContent("1403"), {Spent()});
    Offer::Show(refund);
}

void GiftUI::RestBtnOnClick() {
    auto forget = [] {
        CountSpent([](int) { return 0; });
        if (auto level = BattleController::GetCtrl<GiftCtrl>()) level->RestGift();
    };
    Offer::Ask({.id = refund,
                .times = float(Spent()),
                .deed = forget,
                .flags = IapRewardFlag::NoRecord | IapRewardFlag::NoPiaoZi},
               [self = Ref<GiftUI>(this)](const Ref<RewardBag>& returned) {
                   if (!self) return;
                   self->SetRestInterface(false);
                   self->branches.at(0)->isOn(true);
                   self->SelectGiftBranch(true, 0);
                   self->ShowLearned();
                   RewardUI::OpenRewardUI(returned);
               });
}
