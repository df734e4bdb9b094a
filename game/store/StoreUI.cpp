/*
 * Two store views on a common base of tabs over a list. A tab turning on goes through OnTab to the
 * view's own ShowTab, which calls Fill to turn the page into ShopItems. Refresh picks the tab and
 * turns it on through toggleTree. The flag isOpenStoreUI tells a fresh opening from an uncovering:
 * the views lower it after opening, and OnCloseStart raises it again.
 */
#include "game/store/StoreUI.h"

#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/UIController.h"
#include "framework/ui/UISequence.h"
#include "game/player/Player.h"
#include "game/progression/Offer.h"

static constexpr int premiumPage = 5;

void StoreScreen::OnChildStart() {
    auto& tabs = toggleTree->children();
    // Tabs count from 0 but store pages from 1, hence the index + 1 further down.
    for (int i = 0; i < int(tabs.size()); i++) tabs[size_t(i)]->AddListener({this, &StoreScreen::OnTab}, i);
}

void StoreScreen::OnTab(ToggleTreeStation, ToggleTreeStation to, int index) {
    // The listener hears a tab turning off as well, and that must not fill the list.
    if (to != ToggleTreeStation::On) return;
    scrollRect->ToStart();
    ShowTab(index);
}

void StoreScreen::Fill(int index) {
    auto offers = StoreOffer::At(winName, index + 1);
    for (auto& offer : offers) Offer::Show(offer->reward->dbData().ID);
    lastItem.Fill(scrollRect->content, offers, [](ShopItem& item, auto& offer) { item.SetItem(offer); });
}

void StoreScreen::Choose(const Args& args) {
    // An uncovered store keeps its tab, whatever the arguments say. Numbers out of range go to the
    // nearest tab: with five tabs, 9 gives 4. There must be at least one tab.
    if (!isOpenStoreUI || args.empty()) return;
    currindex = std::clamp(ExtendUtil::ToInt(args[0]), 0, int(toggleTree->children().size()) - 1);
}

void StoreUI::OnChildStart() {
    StoreScreen::OnChildStart();
    gaojiButton->AddListener({this, &StoreUI::BuyPremium});
}

// Pages with nothing to be had are not there.
void StoreUI::Refresh(const Args& args) {
    // Choose reads isOpenStoreUI, so it has to run before the flag is lowered.
    Choose(args);
    isOpenStoreUI = false;
    auto& tabs = toggleTree->children();
    for (size_t i = 0; i < tabs.size(); i++)
        tabs[i]->sceneObject().SetActive(!Offer::At(winName, int(i) + 1).empty());
    // The tab asked for may just have been hidden, so the first one takes its place.
    if (!tabs[size_t(currindex)]->sceneObject().activeSelf()) currindex = 0;
    toggleTree->NotifyToggleOn(currindex, true);
}

void StoreUI::ShowTab(int index) {
    bool isPremium = index + 1 == premiumPage;
    gaojiBan->SetActive(isPremium);
    scrollRect->sceneObject().SetActive(!isPremium);
    // The premium page leaves currindex as it was, so after a tap on it an uncovered store returns
    // to the tab held before.
    if (isPremium) return ShowPremium();
    currindex = index;
    Fill(index);
}

void StoreUI::ShowPremium() {
    // Relies on Refresh having hidden this tab when the page is empty, since at throws without a
    // bag. The bag's iap must be a Currency.
    premium = Offer::At(winName, premiumPage).at(0);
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
    Offer::Ask(premium, [](const Ref<RewardBag>& bought) {
        auto rewards = New<UISequence>();
        // Lines with stationCode 0 each get a reward window of their own, queued in order. The
        // others are left out, and with none left nothing pops up.
        for (auto& line : bought->content)
            if (line->stationCode() == 0)
                rewards->Add("RewardUI", UITweenType::None, OpenFlag::Inorder, {line});
        if (rewards->count()) rewards->Popup();
    });
    // Runs as soon as Ask returns, without regard to whether the pack was granted.
    toggleTree->NotifyToggleOn(0);
}

void StoreUIChinese::OnOpenStart() {
    // There may be no player while the store opens or closes.
    if (Player::player) Player::player->ClosePlayerCamera();
}

void StoreUIChinese::OnCloseStart() {
    if (Player::player) Player::player->OpenPlayerCamera();
    // The next opening without arguments begins at the first tab.
    currindex = 0;
    StoreScreen::OnCloseStart();
}

void StoreUIChinese::Refresh(const Args& args) {
    // Uncovered by a reward, the list is still there.
    isDoAlaph = isOpenStoreUI;
    Choose(args);
    toggleTree->NotifyToggleOn(currindex, true);
}

void StoreUIChinese::ShowTab(int index) {
    currindex = index;
    // A wait or fade left from the previous tab would otherwise go on changing the alpha of this
    // one.
    Async::StopAsync(this);
    if (fade) fade->Kill();
    alaphCanvas->alpha = isDoAlaph ? 0.0f : 1.0f;
    // The sound belongs to changing tabs. At a fresh opening isOpenStoreUI is still up, so this
    // call stays silent and lowers it; an uncovered list is silent because isDoAlaph is down.
    if (isDoAlaph && !std::exchange(isOpenStoreUI, false)) AudioManager::PlayUI("tongyong2");

    Fill(index);
    // An uncovered list skips the fade once, and the flag is up again for the next tab.
    if (std::exchange(isDoAlaph, true)) FadeIn();
}

Method StoreUIChinese::FadeIn() {
    // Passing this as the owner lets StopAsync in ShowTab cancel the wait. Wait and fade both run
    // on real time.
    co_await Async::WaitforSecondsRealTime(0.5f, this);
    fade = alaphCanvas->FadeTo(1, 1).Unscaled();
}
