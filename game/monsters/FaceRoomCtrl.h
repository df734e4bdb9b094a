#pragma once

#include "engine/math/Vector.h"
#include "game/monsters/FighterCtrl.h"

// Whoever stands before the player's eyes leaves room between them and its face and chest, or he would look
// into a head. It steps back, also while it strikes; one that can't holds him off. So is he held who walks at
// it, or he would drive it before him.
class FaceRoomCtrl : public FighterCtrl {
public:
    using FighterCtrl::FighterCtrl;

    void Keep();  // when everybody has moved
    // It has gone back some steps from who comes on and on, and now stands its ground.
    bool standsFirm() const { return given > 1.5f; }

private:
    void CountSteps(float seconds);
    bool isFaceToFace() const;
    bool comesOn() const;
    float Lacks(const Vector3& away) const;
    void Make(float seconds);
    void Tread(float seconds);

    Vector3 stood;    // in the last frame
    float given = 0;  // metres
};
