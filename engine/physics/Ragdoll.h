#pragma once

#include <memory>
#include <vector>

#include "engine/math/Quaternion.h"
#include "engine/object/Component.h"

class btTypedConstraint;

namespace Engine {

class RigidBody;

enum class RagdollState {
    Active,  // its limbs follow the animation
    Dead,    // they hang together by their joints and fall
    Frozen,  // the same until they rest; then they stay as they lie and cost nothing more
};

// How far a falling limb turns in its joint, in degrees as clips count them: from how it stands without any
// turn.
class Joint : public Component {
    LAMPLIT_OBJECT(Joint, (Component), bend, side, twist)

public:
    Vector2 bend{-50, 50};
    float side = 50, twist = 25;  // to either side
};

// Lets a puppet fall. Its limbs are the bodies below, each jointed at its object's own point to the next body
// above. Those that are switched off, with their colliders, are there only while it falls.
class Ragdoll : public Component {
    LAMPLIT_OBJECT(Ragdoll, (Component), mappingWeight)

public:
    static constexpr int stepOrder = 50;  // after whatever poses the puppet

    float mappingWeight = 1;  // how far the puppet is where its limbs fell, from 0, as animated, to 1

    RagdollState state() const { return now; }
    void state(RagdollState value);

    void OnAfterFrame() override;
    void OnDisabled() override { state(RagdollState::Active); }

    Ragdoll();
    ~Ragdoll() override;

private:
    struct Limb {
        Ref<RigidBody> body;
        bool isLent = false;  // switched off but for the fall
        // Below its parent when it fell, and where it is now.
        Vector3 stoodAt, scale;
        Quaternion stood;
        Vector3 position;
        Quaternion rotation;
    };
    void Fall();
    void StandUp();
    void Hold(bool kinematic);
    void Join(RigidBody& limb);
    void Loosen();

    RagdollState now = RagdollState::Active;
    std::vector<Limb> limbs;  // outer ones first
    std::vector<std::unique_ptr<btTypedConstraint>> joints;
    bool rests = false;
    float falling = 0, still = 0;  // seconds
};

}  // namespace Engine
