#include "game/player/DeadPopUI.h"

#include "framework/core/ExtendUtil.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/BlackMaskChange.h"

void DeadPopUI::Refresh(const Args& args) {
    AudioManager::PlayUI("UI_yun");
    callBack = nullptr;
    continueText->sceneObject().SetActive(false);
    int lost = args.empty() ? 0 : ExtendUtil::ToInt(args[0]);
    loss->SetActive(lost > 0);
    countText->text = std::to_string(lost);
    lineText->text = BlackMaskChange::DeathLine();
    causeText->text = args.size() > 1 ? args[1].ToString() : "";
}

void DeadPopUI::ShowText(std::function<void()> action) {
    callBack = std::move(action);
    continueText->sceneObject().SetActive(true);
}

void DeadPopUI::OnExit(const Args& args) {
    if (!callBack) return;
    auto action = std::exchange(callBack, nullptr);
    UIViewBase::OnExit(args);
    action();
}
