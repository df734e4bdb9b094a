#pragma once

#include "framework/ui/UISceneCtrl.h"
#include "game/player/scenes/TimelineController.h"

// How the story begins, played by the menu before the very first level.
class FirstGameTimeline : public TimelineController, public IOpeningTimeline {
    LAMPLIT_OBJECT(FirstGameTimeline, (TimelineController), LoadScene, ActiveScene)

public:
    FirstGameTimeline() { startHide = false; }
    using TimelineController::Play;
    void Play(std::function<void()> callBack) override;
    void LoadScene(std::string name);  // and goes on when it is there: the timeline pauses itself before
    void ActiveScene(std::string name);

protected:
    Curtain curtain() const override { return {.staysVisible = true}; }  // the loading screen comes over it
    void Prepare() override;
    void AfterEnd() override;
};
