#pragma once

#include "engine/time/Method.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Sprite.h"
#include "framework/ui/UIBtnBase.h"
#include "game/player/CoveringView.h"

using namespace Module;

// A game that a thing of the level opens. Who loses is locked out until he watches an advertisement; after
// the fourth loss that opens it for him.
class TinyGameUI : public PausingView {
    LAMPLIT_OBJECT(TinyGameUI, (PausingView), root, backBtn, startBtn, successPanel, adSprite)

public:
    static constexpr int lossesToWin = 4;

    Ref<CanvasGroup> root;
    Ref<UIBtnBase> backBtn, startBtn;
    Ref<UIBtnBase> successPanel;  // over all, once it is won: a press tells of the prize
    Pin<Sprite> adSprite;

    bool needAd = false;  // locked, until one was watched

    void OnChildStart() override;
    void OnOpenStart() override;
    void OnCloseStart() override;
    void OpenWatchAd(bool watchAdWin);
    void OnWatchAd();

protected:
    struct Retry {
        int bag;                      // of AdsData
        const char *title, *another;  // the keys of its heading, and of the question for another try
    };
    virtual Retry retry() const = 0;
    virtual void Begin() = 0;  // the game anew
    virtual void Keep() = 0;   // losses and lock, in the save
    virtual void OnClickStart() = 0;
    virtual void OnHit() = 0;
    virtual void TakePrize() = 0;
    virtual void LeaveWithPrize() = 0;  // after a press

    void Wait();    // for its settings
    void FadeIn();  // they are there
    void Win();
    void AskWhatIsDue(int losses);  // an advertisement, or the prize that was watched for and never taken

private:
    void OnClickSuccess();
    Method OfferAgain();

    bool isWon = false;
};
