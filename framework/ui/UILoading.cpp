#include "framework/ui/UILoading.h"

#include "framework/core/Async.h"
#include "framework/core/ExtendObjects.h"
#include "framework/core/Loading.h"
#include "framework/core/RandomHelper.h"
#include "framework/ui/Language.h"

namespace Module {

static const std::vector<std::string> textInfo{"2353", "2354", "2355", "2356", "2357", "2358", "2366",
                                               "2367", "2368", "2369", "2370", "2371", "2380"};

void UILoading::OnCreated() {
    if (!canvasGroup) canvasGroup = ExtendUtil::AddOrGetComponent<CanvasGroup>(sceneObject());
    Loading::openCallback.Add({this, &UILoading::Open});
    Loading::closeCallback.Add({this, &UILoading::Close});
    sceneObject().SetActive(false);
}

void UILoading::OnDestroyed() {
    Loading::openCallback.Remove({this, &UILoading::Open});
    Loading::closeCallback.Remove({this, &UILoading::Close});
}

void UILoading::Open(const std::string&, const Args& args) {
    canvasGroup->alpha = 1;
    sceneObject().SetActive(true);
    if (args.empty())
        ShowTip();
    else
        ShowTipLater();
}

Method UILoading::ShowTipLater() {
    co_await Async::WaitforSeconds(1.5f, this);
    ShowTip();
}

void UILoading::ShowTip() {
    if (tipsBgImage) tipsBgImage->SetActive(isOpened);
    tipsText->text = isOpened ? Language::GetContent(RandomHelper::Random(textInfo)) : "";
    isOpened = true;
}

void UILoading::Close(const std::string&) {
    if (Loading::isAnyOpen()) return;  // it also stands for the other styles
    canvasGroup->alpha = 0;
    sceneObject().SetActive(false);
}

}  // namespace Module
