#include "game/props/games/TinyGameUI.h"

#include "framework/core/Async.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/UICommpont.h"
#include "framework/ui/UIController.h"
#include "game/data/AnalyticsEvent.h"
#include "game/flow/BattleController.h"
#include "game/progression/Commercialize.h"

void TinyGameUI::OnChildStart() {
    startBtn->AddListener({this, &TinyGameUI::OnClickStart});
    successPanel->AddListener({this, &TinyGameUI::OnClickSuccess});
}

void TinyGameUI::OnOpenStart() {
    PausingView::OnOpenStart();
    successPanel->OnActive(false);
}

void TinyGameUI::OnCloseStart() {
    Async::StopAsync(this);
    ClaimPrize();  // it is the player's, however he leaves
    successPanel->OnActive(false);
    PausingView::OnCloseStart();
}

void TinyGameUI::Wait() {
    root->alpha = 0;
    root->interactable = false;
}

void TinyGameUI::FadeIn() {
    root->interactable = true;
    root->FadeTo(1, 0.3f).Unscaled();
}

void TinyGameUI::AskWhatIsDue(int losses) {
    if (needAd)
        OpenWatchAd(losses == lossesToWin);
    else if (losses == lossesToWin)
        OnHit();
}

void TinyGameUI::OpenWatchAd(bool watchAdWin) {
    Async::StopAsync(this);
    auto [bag, title, another] = offer();
    auto watch = [self = Ref<TinyGameUI>(this), target = std::to_string(bag)] {
        AnalyticsEvent::SendEvent(AnalyticsType::AdsBtnClick, target, false);
        if (self) self->OnWatchAd();
    };
    auto leave = [] {
        UIController::Open(BattleController::screen(), UITweenType::None, OpenFlag::Insertion);
    };
    CommonPopup::Popup(Language::GetContent(title), Language::GetContent(watchAdWin ? "2611" : another), {},
                       {{leave, Language::GetContent("1803")},
                        {watch, Language::GetContent(watchAdWin ? "1855" : "1854"), adSprite}});
    AnalyticsEvent::SendEvent(AnalyticsType::AdsShow, std::to_string(bag), false);
}

void TinyGameUI::OnWatchAd() {
    auto bag = Commercialize::GetRewardBag(offer().bag);
    if (bag->IsTooSoon()) return RewardBag::PayFailTips(bag);  // this screen begins anew when that is closed
    OfferAgain();
    bag->GetReward([self = Ref<TinyGameUI>(this)](const Pin<IapResult>& result) {
        if (!self || !result->isSuccess()) return;
        Async::StopAsync(self.Get());
        self->needAd = false;
        self->Keep();
        BattleController::Save();
        self->Begin();
    });
}

// Nothing came of it, or not even an answer.
Method TinyGameUI::OfferAgain() {
    co_await Async::WaitforSecondsRealTime(0.5f, this);
    auto isFree = [this] { return !UICommpont::isFreezed() && UIController::currentUI() == uiConfig; };
    co_await Async::WaitUntil(isFree, this);
    Begin();
}

void TinyGameUI::ShowSuccess() {
    isWon = true;
    successPanel->OnActive(true);
}

bool TinyGameUI::ClaimPrize() {
    if (!std::exchange(isWon, false)) return false;
    successPanel->OnActive(false);
    TakePrize();
    BattleController::Save();
    return true;
}

void TinyGameUI::OnClickSuccess() {
    if (ClaimPrize()) LeaveWithPrize();
}
