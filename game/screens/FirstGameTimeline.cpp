#include "game/screens/FirstGameTimeline.h"

#include "framework/core/loading/GameScene.h"
#include "framework/kit/AudioManager.h"
#include "game/data/AnalyticsEvent.h"

void FirstGameTimeline::Play(std::function<void()> callBack) {
    sceneObject().SetActive(true);  // the one in the menu's scene waits switched off
    Play({}, {}, std::move(callBack));
}

void FirstGameTimeline::Prepare() {
    AudioManager::StopMusic();
}

void FirstGameTimeline::AfterEnd() {
    if (!key.empty()) AnalyticsEvent::SendEvent(AnalyticsType::CompleteTeach, key, false);
}

void FirstGameTimeline::LoadScene(std::string name) {
    GameScene::LoadAdditive(name, [self = Ref<FirstGameTimeline>(this)] {
        if (self) self->Continue();
    });
}

void FirstGameTimeline::ActiveScene(std::string name) {
    GameScene::SetActiveScene(name);
}
