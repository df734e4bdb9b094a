#pragma once

#include <array>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

namespace Engine {

class Solid;

// Makes the solid colliders on its object and below it one body that falls, is pushed and pushes. A kinematic
// one only follows its object, bone by bone, and pushes others on its way. May be added, changed and removed
// at any time.
class RigidBody : public Component {
    LAMPLIT_OBJECT(RigidBody, (Component), mass, kinematic, gravity, friction, bounce, drag)

public:
    float mass = 1;
    bool kinematic = false, gravity = true;
    float friction = 0.6f, bounce = 0.1f, drag = 0.05f;

    Vector3 velocity() const;
    void velocity(const Vector3& value);
    // In newtons, for the length of one physics step.
    void AddForce(const Vector3& force);
    void AddForce(const Vector3& force, const Vector3& at);
    // Away from a point, weaker towards the edge of its reach.
    void AddExplosionForce(float force, const Vector3& from, float radius);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Solid;
    friend class Collider;
    friend class Ragdoll;
    using Settings = std::array<float, 6>;
    Settings settings() const { return {mass, float(kinematic), float(gravity), friction, bounce, drag}; }
    void Rebuild();
    Solid* Free();  // its body as its fields say now; null for one that cannot be pushed

    Pin<Solid> solid;  // of a free body
    Settings built{};
};

}  // namespace Engine
