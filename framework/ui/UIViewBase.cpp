/*
 * Gives screens their common behaviour: Init names and prepares one, the animators start the
 * tweens of its parts, and OnExit turns a step back into a request to UIController. The stack of
 * open screens is read here but changed through Close and Open.
 */
#include "framework/ui/UIViewBase.h"

#include "engine/input/Input.h"
#include "engine/loop/Stage.h"
#include "framework/ui/UIController.h"

namespace Module {

void UIViewBase::Init(const std::string& name) {
    winName = name;
    model = {};
    OnChildStart();
    OnWinInitComplete();
}

void UIViewBase::OnExit(const Args& args) {
    auto& stack = UIController::winList();
    if (stack.size() <= 1) return;
    auto& below = stack[stack.size() - 2];
    UIViewBase* covered = below->viewBase().Get();
    if (model.isPopup) {
        if (covered) covered->model.direction = UIOpenDirection::Backward;
        UIController::Close(winName, model.tweenType);
    } else {
        // A full screen leaves by opening the one below; given no args, that one gets those its
        // model still holds.
        UIController::Open(below->m_winName, UIModel::Invert(model.tweenType), OpenFlag::Insertion,
                           args.empty() && covered ? covered->model.args : args);
    }
}

void UIViewBase::PlayParts(void (PartTween::*play)(), const std::function<void()>& finish) {
    try {
        if (m_partTweens.empty() || dynamicGetChildAnimation)
            m_partTweens = sceneObject().GetComponentsInChildren<PartTween>();
        for (auto& part : m_partTweens)
            if (part && part->loops != -1) (part.Get()->*play)();
    } catch (...) {
        // Whoever waits for the transition gets finish even if a tween throws. The usual call
        // stands after the try, so an exception from finish itself can't call it twice.
        finish();
        throw;
    }
    finish();
}

void UIViewBase::EnterAnimator(std::function<void()> finish) {
    PlayParts(&PartTween::Restart, finish);
}
void UIViewBase::ExitAnimator(std::function<void()> finish) {
    PlayParts(&PartTween::PlayBackwards, finish);
}

void UIViewBase::OnFrame() {
    model.UpdateModel();
    if (Stage::options().developer && Input::wentDown("-") && uiConfig) ReloadUI();
}

}  // namespace Module
