/*
 * Registers the steps of the automatic players by calling each one's own function in turn; a new
 * player needs its call here, next to its header above.
 */
#include "game/autoplay/Autoplay.h"

#include "game/autoplay/Beholder.h"
#include "game/autoplay/CoverCheck.h"
#include "game/autoplay/Gleaner.h"
#include "game/autoplay/Greeter.h"
#include "game/autoplay/MissingParts.h"
#include "game/autoplay/PocketFinder.h"
#include "game/autoplay/Pupil.h"
#include "game/autoplay/RandomPlayer.h"
#include "game/autoplay/Sleeper.h"
#include "game/autoplay/Traces.h"
#include "game/autoplay/Wanderer.h"

void Autoplay::AddAutoplay() {
    ScriptedPlayer::AddSteps();
    RandomPlayer::AddStep();
    Wanderer::AddStep();
    Sleeper::AddStep();
    PocketFinder::AddStep();
    MissingParts::AddStep();
    CoverCheck::AddStep();
    Greeter::AddStep();
    Pupil::AddStep();
    Gleaner::AddStep();
    Beholder::AddStep();
    Traces::AddStep();
}
