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

// Bodies, contacts and questions about what is where. All places are as they are now: whatever moved in this frame
// has moved here, too.
class Physics {
public:
    static constexpr unsigned everything = ~0u;

    // The nearest thing on the way. A ray that begins inside a collider does not hit that one.
    static bool Raycast(const Ray& ray, float distance, RaycastHit& hit, unsigned layers = everything, Triggers triggers = Triggers::Hit);
    // Everything on the way into a list of fixed length, in no order; returns how many. The rest is lost.
    static int RaycastAll(const Ray& ray, float distance, RaycastHit* hits, int room, unsigned layers = everything, Triggers triggers = Triggers::Hit);
    static bool SphereCast(const Ray& ray, float radius, float distance, RaycastHit& hit, unsigned layers = everything);
    static std::vector<Ref<Collider>> OverlapSphere(const Vector3& center, float radius, unsigned layers = everything, Triggers triggers = Triggers::Hit);
    static std::vector<Ref<Collider>> OverlapBox(const Vector3& center, const Vector3& size, const Quaternion& turn, unsigned layers = everything,
                                                 Triggers triggers = Triggers::Hit);

    // Whether two layers touch each other at all; by default all do.
    static void LayersMeet(int a, int b, bool meet);
    static void Gravity(const Vector3& metresPerSecondSquared);

    // Corners of all still, solid scenery in these layers, three a triangle: what the navigation mesh is made from.
    static std::vector<Vector3> SceneryTriangles(unsigned layers = everything);
    static std::vector<Vector3> DebugLines();  // two points a line

    // By the frame: as many steps of Time::physicsStep as the time asks for, none while it or the time scale is 0.
    static void Update(float scaledSeconds);
    static void Clear();
};

void AddPhysicsClasses();

}  // namespace Engine
