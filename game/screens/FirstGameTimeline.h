#pragma once

#include "engine/animation/Director.h"
#include "engine/object/Callback.h"
#include "game/flow/BattleTypes.h"

// How the story begins, played by the menu before the very first level.
class FirstGameTimeline : public Component {
    LAMPLIT_OBJECT(FirstGameTimeline, (Component), director, OnComplete)

public:
    Ref<Director> director;
    void Play(Callback<> endAction);  // no way back until it is over
    void OnComplete();                // by its last marker

private:
    Callback<> finished;
};
