#include "framework/ui/UILoading.h"

#include <utility>

#include "framework/core/loading/Loading.h"
#include "framework/core/objects/ExtendObjects.h"
#include "framework/core/values/RandomHelper.h"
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

void UILoading::Open(const std::string&, const Args& args) {
    bool isMore = sceneObject().activeSelf();
    canvasGroup->alpha = 1;
    sceneObject().SetActive(true);
    if (isMore && args.empty()) return;  // what it says still holds
    std::string text;
    for (auto& line : args) text += (text.empty() ? "" : "\n") + line.ToString();
    if (args.empty() && std::exchange(isOpened, true))
        text = Language::GetContent(RandomHelper::Random(textInfo));
    if (tipsBgImage) tipsBgImage->SetActive(!text.empty());
    tipsText->text = text;
}

void UILoading::Close(const std::string&) {
    if (Loading::isAnyOpen()) return;  // it also stands for the other styles
    canvasGroup->alpha = 0;
    sceneObject().SetActive(false);
}

}  // namespace Module
