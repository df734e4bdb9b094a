#pragma once

#include "engine/math/Vector.h"
#include "framework/core/values/Value.h"
#include "game/monsters/FighterCtrl.h"

// What a fighting monster perceives of the player, and what it makes of it: it sees him and wonders, is sure
// and hunts him, loses him; it hears noises, and others who fight.
class SenseCtrl : public FighterCtrl {
public:
    using FighterCtrl::FighterCtrl;

    float missPlayerTime = 0;           // seconds without him
    Vector3 memeryPosition;             // where it last knew him
    float missPlayerDelayTime() const;  // seconds without him until it has lost him
    float memPlayerTime() const;        // and until it no longer guesses where he went
    bool isSpectator() const;           // of an elite or a boss, who has the stage to himself

    void Perceive();    // each frame
    void CallOthers();  // who fights isn't alone for long
    void OnHearTarget(const Vector3& point, const Args& args);
    void OnPlayerHide(bool isHide);

    // The monster has changed its mind.
    void Expect(FightState state);
    void Hunt();
    void Lose();
    void Forget() { sensorMinTime = 0; }
    void OnDrawGizmos() override;

private:
    void See(float seconds);
    void Miss(float seconds);

    float _seePlayerTime = 0;
    float senserTime = 0;     // since it last called the others
    float sensorMinTime = 0;  // until it answers their calls again: each takes a little of it off
};
