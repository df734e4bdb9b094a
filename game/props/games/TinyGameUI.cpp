/*
 * Holds what the small games share: hiding the window until it is ready, the lock after a loss,
 * and the giving of the prize. A game calls AskWhatIsDue whenever it begins anew; this opens the
 * offer, hands over the prize, or lets him play. A watched advertisement clears the lock, saves it
 * and calls Begin, which asks again.
 */
#include "game/props/games/TinyGameUI.h"

#include "framework/core/waits/Async.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/UICommpont.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleController.h"
#include "game/progression/Offer.h"

void TinyGameUI::OnChildStart() {
    startBtn->AddListener({this, &TinyGameUI::OnClickStart});
    successPanel->AddListener({this, &TinyGameUI::OnClickSuccess});
    Wait();
}

void TinyGameUI::OnOpenStart() {
    PausingView::OnOpenStart();
    successPanel->OnActive(false);
    isWon = false;
}

void TinyGameUI::OnCloseStart() {
    Async::StopAsync(this);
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

// With 4 losses and the lock on, the offer promises the prize; with the lock gone, OnHit gives it.
// With fewer losses and no lock nothing happens.
void TinyGameUI::AskWhatIsDue(int losses) {
    if (needAd)
        OpenWatchAd(losses == lossesToWin);
    else if (losses == lossesToWin)
        OnHit();
}

void TinyGameUI::OpenWatchAd(bool watchAdWin) {
    Async::StopAsync(this);
    auto [bag, title, another] = retry();
    auto watch = [self = Ref<TinyGameUI>(this)] {
        if (self) self->OnWatchAd();
    };
    auto leave = [] {
        UIController::Open(BattleController::screen(), UITweenType::None, OpenFlag::Insertion);
    };
    CommonPopup::Popup(Language::GetContent(title), Language::GetContent(watchAdWin ? "2611" : another), {},
                       {{leave, Language::GetContent(CommonPopup::cancel)},
                        {watch, Language::GetContent(watchAdWin ? "1855" : "1854"), adSprite}});
    Offer::Show(bag);
}

void TinyGameUI::OnWatchAd() {
    // Started before the request, as a way back: an answer stops it, and without one it calls
    // Begin, which offers again.
    OfferAgain();
    Offer::Ask({retry().bag}, [self = Ref<TinyGameUI>(this)](auto&) {
        if (!self) return;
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
    auto isFree = [this] {
        return !UICommpont::isFreezed() && !CommonPopup::isPopup && UIController::currentUI() == uiConfig;
    };
    co_await Async::WaitUntil(isFree, this);
    Begin();
}

// It is the player's from now on, however he leaves.
void TinyGameUI::Win() {
    // Cleared only in OnOpenStart, so a second hit in the same opening gives nothing more.
    if (std::exchange(isWon, true)) return;
    TakePrize();
    BattleController::Save();
}

void TinyGameUI::OnClickSuccess() {
    successPanel->OnActive(false);
    LeaveWithPrize();
}
