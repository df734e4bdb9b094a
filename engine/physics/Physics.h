#pragma once

#include <vector>

#include "engine/math/Quaternion.h"
#include "engine/math/Shapes.h"
#include "engine/object/Object.h"

namespace Engine {

class Collider;

struct RaycastHit {
    Ref<Collider> collider;
    Vector3 point, normal;
    float distance = 0;
};

// Two solid things that began to touch, as told to one of them.
struct Contact {
    Collider &own, &other;
    Vector3 point, normal;  // away from the other
    float impulse;
};

enum class Triggers { Hit, Pass };

// Bodies, contacts and questions about what is where. All places are as they are now: whatever moved in this
// frame has moved here, too.
class Physics {
public:
    // Masks of layers. Triggers that no ray should meet lie on "Ignore Raycast".
    static constexpr unsigned everything = ~0u, visible = ~(1u << 2);

    // The nearest thing on the way. A ray that begins inside a collider does not hit that one.
    static bool Raycast(const Ray& ray, float distance, RaycastHit& hit, unsigned layers = visible,
                        Triggers triggers = Triggers::Hit);
    // Each collider on the way once, into a list of fixed length, in no order; returns how many. The rest is
    // lost.
    static int RaycastAll(const Ray& ray, float distance, RaycastHit* hits, int room,
                          unsigned layers = visible, Triggers triggers = Triggers::Hit);
    static bool SphereCast(const Ray& ray, float radius, float distance, RaycastHit& hit,
                           unsigned layers = visible);
    static std::vector<Ref<Collider>> OverlapSphere(const Vector3& center, float radius,
                                                    unsigned layers = everything,
                                                    Triggers triggers = Triggers::Hit);
    static std::vector<Ref<Collider>> OverlapBox(const Vector3& center, const Vector3& size,
                                                 const Quaternion& turn, unsigned layers = everything,
                                                 Triggers triggers = Triggers::Hit);
    // What one stands on: the nearest solid scenery below.
    static bool FindGround(const Vector3& from, float reach, RaycastHit& hit, unsigned layers = everything);

    // Whether two layers touch each other at all; by default all do.
    static void LayersMeet(int a, int b, bool meet);
    static void Gravity(const Vector3& metresPerSecondSquared);

    // All solid things that no body or walker carries.
    static std::vector<Ref<Collider>> Scenery(unsigned layers = everything);
    static std::vector<Vector3> DebugLines();  // two points a line

    // By the frame: as many steps of Time::physicsStep as the time asks for, none while it or the time scale
    // is 0.
    static void Update(float scaledSeconds);
    static void Clear();
};

void AddPhysicsClasses();

}  // namespace Engine
