#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "framework/core/values/Value.h"

namespace Module {

// The loading screen: Loading::Open(UILoading::uiLoading, "EnterBattle"). It says what it is told, line by
// line; else from its second showing on it has a tip.
class UILoading : public Component {
    LAMPLIT_OBJECT(UILoading, (Component), canvasGroup, tipsText, tipsBgImage)

public:
    static constexpr const char* uiLoading = "uiLoading";

    Ref<CanvasGroup> canvasGroup;
    Ref<Text> tipsText;
    Ref<SceneObject> tipsBgImage;

    void OnCreated() override;

private:
    void Open(const std::string& style, const Args& args);
    void Close(const std::string& style);
    bool isOpened = false;
};

}  // namespace Module
