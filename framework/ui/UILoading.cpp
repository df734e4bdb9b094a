#include "framework/ui/UILoading.h"

#include "framework/core/loading/Loading.h"
#include "framework/core/objects/ExtendObjects.h"
#include "framework/core/values/RandomHelper.h"
#include "framework/ui/Language.h"

namespace Module {

// In the order in which one meets what they speak of.
static const std::vector<std::string> textInfo{"2380", "2353", "2368", "2354", "2355", "2369", "2366", "2356",
                                               "2371", "2357", "2382", "2358", "2381", "2367", "2370"};

void UILoading::OnCreated() {
    if (!canvasGroup) canvasGroup = ExtendUtil::AddOrGetComponent<CanvasGroup>(sceneObject());
    Loading::openCallback.Add({this, &UILoading::Open});
    Loading::closeCallback.Add({this, &UILoading::Close});
    sceneObject().SetActive(false);
}

void UILoading::Open(const std::string&, const Args& args) {
    bool isMore = sceneObject().activeSelf();
    canvasGroup->alpha = 1;
    sceneObject().SetActive(true);
    if (isMore && args.empty()) return;  // what it says still holds
    std::string text;
    for (auto& line : args) text += (text.empty() ? "" : "\n") + line.ToString();
    if (args.empty()) {
        // Who has just begun knows of little yet.
        size_t known = std::min(textInfo.size(), 3 * size_t(opened++));
        if (known) text = Language::GetContent(textInfo[Random::Range(0, int(known))]);
    }
    if (tipsBgImage) tipsBgImage->SetActive(!text.empty());
    tipsText->text = text;
}

void UILoading::Close(const std::string&) {
    if (Loading::isAnyOpen()) return;  // it also stands for the other styles
    canvasGroup->alpha = 0;
    sceneObject().SetActive(false);
}

}  // namespace Module
