#pragma once

#include "game/player/scenes/StoryTimelines.h"

// Scenes about things of the level.

// A seal is broken, and the player goes through to what lies behind.
class RemoveSealTimeline : public TimelineController {
    LAMPLIT_OBJECT(RemoveSealTimeline, (TimelineController), LoadScene, Flash)

public:
    void LoadScene();
    void Flash();  // when what lies behind is there

protected:
    bool leadsElsewhere() const override { return true; }
    void Prepare() override;
    void Leave() override;

private:
    bool isThrough = false;
};

// A revival lantern is lit for the first time.
class DengLongTimeline : public TimelineController {
    LAMPLIT_OBJECT(DengLongTimeline, (TimelineController), Lighting)

public:
    void Lighting();

protected:
    void Prepare() override;
};

// Down into the graveyard, where the old woman tells her story.
class JumpDownTimeline : public StoryTimeline {
    LAMPLIT_OBJECT(JumpDownTimeline, (StoryTimeline))

protected:
    Curtain curtain() const override { return {.falls = 0, .dark = 0.3f, .fallsAtEnd = 0}; }
    void Prepare() override;
    Method End() override;
    void AfterEnd() override;
};
