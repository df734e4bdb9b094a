#include "game/screens/FirstGameTimeline.h"

#include "framework/ui/UIController.h"
#include "game/flow/AboveFlow.h"

void FirstGameTimeline::Play(Callback<> endAction) {
    AboveFlow::stopMusic();
    UIController::canPhysiceback(false);
    finished = std::move(endAction);
    director->Play();
}

void FirstGameTimeline::OnComplete() {
    std::exchange(finished, nullptr)();
}
