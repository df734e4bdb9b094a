#include "game/screens/FirstGameTimeline.h"

#include "framework/kit/AudioManager.h"
#include "framework/ui/UIController.h"

void FirstGameTimeline::Play(Callback<> endAction) {
    AudioManager::StopMusic();
    UIController::canPhysiceback(false);
    finished = std::move(endAction);
    director->Play();
}

void FirstGameTimeline::OnComplete() {
    std::exchange(finished, nullptr)();
}
