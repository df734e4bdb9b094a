#pragma once

#include "engine/object/Component.h"
#include "engine/math/Vector.h"

namespace Engine {

class Solid;

// Makes the colliders on its object and below it one body that falls, is pushed and pushes. A kinematic one only
// follows its object, and pushes others on its way.
class RigidBody : public Component {
    LAMPLIT_OBJECT(RigidBody, (Component), mass, kinematic, gravity, friction, bounce, drag)

public:
    float mass = 1;
    bool kinematic = false, gravity = true;
    float friction = 0.6f, bounce = 0.1f, drag = 0.05f;

    void Kinematic(bool value);  // while it lives
    Vector3 velocity() const;
    void velocity(const Vector3& value);
    void AddForce(const Vector3& newton);
    void AddImpulse(const Vector3& impulse);
    void AddImpulse(const Vector3& impulse, const Vector3& at);
    // Away from a point, weaker towards the edge of its reach.
    void AddExplosion(float impulse, const Vector3& center, float radius);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Solid;
    friend class Collider;
    void Rebuild();
    Pin<Solid> solid;
};

}  // namespace Engine
