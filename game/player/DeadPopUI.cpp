/*
 * Holds the death screen until both a touch and the call of ShowText have come, in either order;
 * the later of the two closes it and runs the action.
 */
#include "game/player/DeadPopUI.h"

#include "engine/ui/Canvas.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/BlackMaskChange.h"
#include "framework/ui/Language.h"

void DeadPopUI::Refresh(const Args& args) {
    AudioManager::PlayUI("UI_yun");
    callBack = nullptr;
    wantsOn = false;
    ShowWay("3181", 0.4f);
    int lost = args.empty() ? 0 : ExtendUtil::ToInt(args[0]);
    loss->SetActive(lost > 0);
    countText->text = std::to_string(lost);
    lineText->text = BlackMaskChange::DeathLine();
    causeText->text = args.size() > 1 ? args[1].ToString() : "";
}

void DeadPopUI::ShowText(std::function<void()> action) {
    callBack = std::move(action);
    wantsOn ? OnExit({}) : ShowWay("3181", 1);
}

void DeadPopUI::ShowWay(const std::string& key, float alpha) {
    continueText->text = Language::GetContent(key);
    continueText->sceneObject().GetComponent<CanvasGroup>()->alpha = alpha;
}

void DeadPopUI::OnExit(const Args& args) {
    if (!callBack) {
        wantsOn = true;
        return ShowWay("3188", 1);
    }
    // Emptied before anything else, so a further touch cannot run the action twice. It runs last,
    // when the screen has already been left.
    auto action = std::exchange(callBack, nullptr);
    UIViewBase::OnExit(args);
    action();
}
