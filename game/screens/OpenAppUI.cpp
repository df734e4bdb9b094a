#include "game/screens/OpenAppUI.h"

#include "framework/core/loading/Loading.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/data/Channel.h"
#include "framework/ui/UIController.h"
#include "framework/ui/UILoading.h"
#include "game/flow/BattleKeys.h"

constexpr float pageTime = 1.5f, fadeTime = 1;  // seconds

void OpenAppUI::OnChildStart() {
    bool china = Channel::isChina();
    for (auto& object : chinaObj) object->SetActive(china);
    logoChina->SetActive(china);
    logo->SetActive(!china);
    tipBtn->AddListener({this, &OpenAppUI::OnTipBtn});
    closeTipBtn->AddListener({this, &OpenAppUI::OnCloseTip});
}

void OpenAppUI::Refresh(const Args& args) {
    callBack = args.empty() ? Callback<>() : args[0].As<Callback<>>();
}

void OpenAppUI::OnOpenComplete() {
    Loading::Close(UILoading::uiLoading, LoadingKey::AppStart);
    timeline->Play();
}

void OpenAppUI::LogoEnd() {
    if (!std::exchange(showsPages, true)) Pages();
}

// At once: who goes on early doesn't read two of them, one over the other.
static void Hide(const Ref<CanvasGroup>& page) {
    Tweens::Kill(*page);
    page->alpha = 0;
}

static void Fade(const Ref<CanvasGroup>& page, float alpha) {
    Tweens::Kill(*page);
    page->FadeTo(alpha, fadeTime).Unscaled().Id(*page);
}

Method OpenAppUI::Pages() {
    co_await PageTime();
    Fade(jingGao, 0);
    co_await PageTime();
    timeline->time(timeline->duration());  // it would bring the first one back
    co_await Async::WaitForEndOfFrame(this);
    Hide(jingGao);
    for (auto& page : {tipsCanvas, headset}) {
        isSeen = false;
        Fade(page, 1);
        co_await PageTime();
        Fade(page, 0);
        co_await PageTime();
        Hide(page);
    }
    TimelineComplete();
}

AsyncTask OpenAppUI::PageTime() {
    return Async::WaitUntil(
        [this, left = pageTime]() mutable {
            return isSeen || (left -= TimeHelper::deltaTimeIgnorePause()) <= 0;
        },
        this);
}

void OpenAppUI::GoOn() {
    if (showsPages)
        isSeen = true;
    else  // the logo's last second fades it out
        timeline->time(std::max(timeline->time(), timeline->duration() - fadeTime));
}

void OpenAppUI::TimelineComplete() {
    std::exchange(callBack, nullptr)();
}

void OpenAppUI::OnCloseStart() {
    Async::StopAsync(this);
    Resume();
}

void OpenAppUI::OnTipBtn() {
    auto notice = UIController::Popup("AgeTipPopup", UITweenType::Fade);
    if (std::exchange(pauses, true)) return;
    // However it is closed: with its button or with the back key.
    notice->OnCloseComplete.Add([self = Ref<OpenAppUI>(this)](UITweenType) {
        if (self) self->Resume();
    });
    TimeHelper::Pause();
}

void OpenAppUI::Resume() {
    if (std::exchange(pauses, false)) TimeHelper::Continue();
}

void OpenAppUI::OnCloseTip() {
    tipWindow->SetActive(false);
    TimeHelper::Continue();
}
