#pragma once

#include "engine/physics/Physics.h"
#include "framework/core/space/Line.h"

namespace Module {

// The nearest thing on a ray, triggers included. Of up to 32 on its way those that it begins in count only
// when there is nothing else.
class PhysicsTools {
public:
    static bool Raycast(const Ray& ray, RaycastHit& hit, float maxDistance, unsigned mask,
                        bool debugLine = false);
    static bool Raycast(const Ray& ray, float maxDistance, unsigned mask, bool debugLine = false);
    static bool Raycast(const Vector3& startPoint, const Vector3& dir, RaycastHit& hit, float maxDistance,
                        unsigned mask, bool debugLine = false);
    static bool Raycast(const Vector3& startPoint, const Vector3& dir, float maxDistance, unsigned mask,
                        bool debugLine = false);
    static bool Raycast(const Line& line, RaycastHit& hit, float maxDistance, unsigned mask,
                        bool debugLine = false);

    static int SortRayCastHit(const RaycastHit& x, const RaycastHit& y);  // below 0: x comes first
};

}  // namespace Module
