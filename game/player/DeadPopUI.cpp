#include "game/player/DeadPopUI.h"

#include "framework/kit/AudioManager.h"

void DeadPopUI::Refresh(const Args& args) {
    AudioManager::PlayUI("UI_yun");
    callBack = nullptr;
    continueText->sceneObject().SetActive(false);
    if (!args.empty()) countText->text = args[0].ToString();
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
