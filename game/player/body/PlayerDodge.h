#pragma once

#include "engine/object/Transform.h"
#include "framework/core/time/Clock.h"
#include "game/player/body/PlayerSide.h"

// A leap out of a blow's way. In its first moments no blow counts, and what it leaves behind may take one.
class PlayerDodge : public PlayerSide {
    LAMPLIT_OBJECT(PlayerDodge, (PlayerSide), dodgeTime, dodgeSpeed, dodgeGodTime, perfectDodgeTime)

public:
    static constexpr const char* decoyPath = "Agent/Player/PlayerDodgePart.prefab";
    using Wish = void (::Player::*)();

    float dodgeTime = 0.2f, dodgeSpeed = 50;  // seconds, metres a second
    float dodgeGodTime = 0.2f;                // seconds in which no blow counts
    float perfectDodgeTime = 0.1f;            // and those in which it makes the dodge perfect

    void Dodge();
    bool isSafe() const { return dodgeGodClock && dodgeGodClock->isActive(); }
    bool IsLater(Wish wish);      // what is asked for during a dodge is done after it; the last wish counts
    Vector3 Move(float seconds);  // metres a second

private:
    void PhysicsDodge();
    void Aim(Vector2 way);

    Pin<Clock> dodgeGodClock;
    Vector3 dodgeDir, gone;
    float dodged = 0;  // seconds of the one under way
    Wish afterDodge = nullptr;
    double wishedAt = -1;
};
