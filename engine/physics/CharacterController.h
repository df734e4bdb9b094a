#pragma once

#include "engine/physics/Collider.h"
#include "engine/time/Time.h"

namespace Engine {

// An upright capsule that walks: slides along walls, climbs steps and slopes, stays on the ground going down.
// Its object's place is the sole of its feet plus `center`. Writing the object's place moves it there.
class CharacterController : public CapsuleCollider {
    LAMPLIT_OBJECT(CharacterController, (CapsuleCollider), stepHeight, slopeLimit, skin)

public:
    float stepHeight = 0.32f;
    float slopeLimit = 45;  // degrees
    float skin = 0.02f;     // kept from everything

    CharacterController() { center = {0, 0.85f, 0}; }

    void Move(const Vector3& displacement);
    // Metres a second along the ground; gravity comes by itself.
    void SimpleMove(const Vector3& velocity, float seconds = Time::deltaTime());
    bool isGrounded() const { return grounded; }  // by the last move
    // Whether a body of this height could stand here.
    bool HasRoom(float wantedHeight) const;

private:
    Vector3 Slide(Vector3 from, Vector3 way) const;
    struct Met {
        Vector3 normal, point;
    };
    float Sweep(const Vector3& from, const Vector3& way, Met& met) const;  // the free part of the way, 0 to 1
    bool CarriesFeet(const Met& ground) const;
    Vector3 PushOut(Vector3 at) const;
    // A part of a move: over the ground, up and down. They give where it is then.
    Vector3 Advance(const Vector3& at, const Vector3& way, bool climbs) const;
    Vector3 Rise(const Vector3& at, float height);
    Vector3 Sink(const Vector3& at, float depth);

    bool grounded = false;
    float falling = 0;
};

}  // namespace Engine
