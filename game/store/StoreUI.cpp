#include "game/store/StoreUI.h"

#include "framework/core/Async.h"
#include "framework/core/ExtendUtil.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/UIController.h"
#include "framework/ui/UISequence.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/DataMgr.h"
#include "game/flow/Mission.h"
#include "game/player/Player.h"
#include "game/progression/Commercialize.h"

using Project::Data::AdsData;
using Project::Data::IapData;

void StoreScreen::OnChildStart() {
    auto& tabs = toggleTree->children();
    for (int i = 0; i < int(tabs.size()); i++) tabs[size_t(i)]->AddListener({this, &StoreScreen::OnTab}, i);
}

void StoreScreen::OnTab(ToggleTreeStation, ToggleTreeStation to, int index) {
    if (to != ToggleTreeStation::On) return;
    scrollRect->ToStart();
    ShowTab(index);
}

// What is watched for comes first.
static void Sort(std::vector<Pin<RewardBag>>& bags) {
    std::stable_sort(bags.begin(), bags.end(), [](auto& a, auto& b) {
        auto place = [](auto& bag) { return std::pair(!bag->isAds(), bag->index()); };
        return place(a) < place(b);
    });
}

void StoreUI::OnChildStart() {
    StoreScreen::OnChildStart();
    gaojiButton->AddListener({this, &StoreUI::BuyPremium});
    for (auto& row : DataMgr::Instance().GetSqlService<IapData>().tableList())
        if (row.type == 5 && !premium) premium = Commercialize::GetRewardBag(row);
}

void StoreUI::Refresh(const Args&) {
    toggleTree->children().back()->sceneObject().SetActive(premium && premium->stationCode() == 0);
    toggleTree->NotifyToggleOn(currindex, true);
}

void StoreUI::ShowTab(int index) {
    bool isPremium = index == int(toggleTree->children().size()) - 1;
    gaojiBan->SetActive(isPremium);
    scrollRect->sceneObject().SetActive(!isPremium);
    if (isPremium) return ShowPremium();
    currindex = index;
    std::vector<Pin<RewardBag>> bags;
    for (auto& row : DataMgr::Instance().GetSqlService<IapData>().tableList())
        if (row.type == index + 1) bags.push_back(Commercialize::GetRewardBag(row));
    for (auto& row : DataMgr::Instance().GetSqlService<AdsData>().tableList())
        if ((row.adsArg1 == "1" || row.adsArg1 == "3") && ExtendUtil::ToInt(row.adsArg2) == index + 1)
            bags.push_back(Commercialize::GetRewardBag(row));
    std::erase_if(bags, [](auto& bag) { return bag->stationCode() != 0; });
    Sort(bags);
    lastItem.Fill(scrollRect->content, bags, [](ShopItem& item, auto& bag) { item.SetItem(bag); });
}

void StoreUI::ShowPremium() {
    gaojiTitle->text = premium->GetText("Title");
    gaojibanPrice->text = Ref<Iap>(premium->iap).As<Currency>()->price();
    for (size_t i = 0; i < rewardDes.size(); i++) {
        rewardDes[i]->sceneObject().SetActive(i < premium->content.size());
        if (i >= premium->content.size()) continue;
        auto& line = *premium->content[i];
        rewardDes[i]->Show(line, line.GetText("Title") + "  ×" + Value(line.dbCount).ToString());
    }
}

void StoreUI::BuyPremium() {
    premium->GetReward([](const Pin<IapResult>& result) {
        if (!result->isSuccess()) return;
        auto rewards = New<UISequence>();
        for (auto& line : result->reward->content)
            if (line->stationCode() == 0)
                rewards->Add("RewardUI", UITweenType::None, OpenFlag::Inorder, {line});
        if (rewards->count()) rewards->Popup();
    });
    toggleTree->NotifyToggleOn(0);
}

void StoreUIChinese::OnOpenStart() {
    if (Player::player) Player::player->ClosePlayerCamera();
}

void StoreUIChinese::OnCloseStart() {
    if (Player::player) Player::player->OpenPlayerCamera();
    currindex = 0;
    isOpenStoreUI = true;
}

void StoreUIChinese::Refresh(const Args& args) {
    // Uncovered by a reward, the list is still there.
    isDoAlaph = isOpenStoreUI;
    if (isOpenStoreUI && !args.empty())
        currindex = std::clamp(ExtendUtil::ToInt(args[0]), 0, int(toggleTree->children().size()) - 1);
    toggleTree->NotifyToggleOn(currindex, true);
}

void StoreUIChinese::ShowTab(int index) {
    currindex = index;
    Async::StopAsync(this);
    if (fade) fade->Kill();
    alaphCanvas->alpha = isDoAlaph ? 0.0f : 1.0f;
    if (isDoAlaph && !std::exchange(isOpenStoreUI, false)) AudioManager::PlayUI("tongyong2");

    // After the first night some give more.
    auto first = Mission::Find(Mission::firstNight);
    bool isBloodMoon = first && first->isComplete();
    std::vector<Pin<StoreOffer>> offers;
    for (auto row : DataMgr::Instance().GetSqlService<AdsData>().tableList()) {
        if ((row.adsArg1 != "1" && row.adsArg1 != "2") || row.type != index + 1) continue;
        AnalyticsEvent::SendEvent(AnalyticsType::AdsShow, std::to_string(row.ID), false);
        if (isBloodMoon && !row.rewardCount2.empty()) row.rewardCount = row.rewardCount2;
        if (auto offer = StoreOffer::Create(row)) offers.push_back(offer);
    }
    std::stable_sort(offers.begin(), offers.end(),
                     [](auto& a, auto& b) { return a->row.level < b->row.level; });
    lastItem.Fill(scrollRect->content, offers, [=](ShopItem& item, auto& offer) {
        item.SetItem(offer, isBloodMoon && !offer->row.rewardCount2.empty());
    });
    if (std::exchange(isDoAlaph, true)) FadeIn();
}

Method StoreUIChinese::FadeIn() {
    co_await Async::WaitforSecondsRealTime(0.5f, this);
    fade = alaphCanvas->FadeTo(1, 1).Unscaled();
}
