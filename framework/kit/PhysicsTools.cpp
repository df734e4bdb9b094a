#include "framework/kit/PhysicsTools.h"

#include <array>

namespace Module {

int PhysicsTools::SortRayCastHit(const RaycastHit& x, const RaycastHit& y) {
    if (x.distance == 0 || y.distance == 0) return int(x.distance == 0) - int(y.distance == 0);
    return int(x.distance > y.distance) - int(x.distance < y.distance);
}

bool PhysicsTools::Raycast(const Ray& ray, RaycastHit& hit, float maxDistance, unsigned mask, bool) {
    static std::array<RaycastHit, 32> hits;
    hit = {};
    int count = Physics::RaycastAll({ray.origin, ray.direction.Normalized()}, maxDistance, hits.data(),
                                    int(hits.size()), mask);
    for (int i = 0; i < count; i++)
        if (i == 0 || SortRayCastHit(hits[size_t(i)], hit) < 0) hit = hits[size_t(i)];
    return count > 0;
}

bool PhysicsTools::Raycast(const Ray& ray, float maxDistance, unsigned mask, bool debugLine) {
    RaycastHit hit;
    return Raycast(ray, hit, maxDistance, mask, debugLine);
}
bool PhysicsTools::Raycast(const Vector3& startPoint, const Vector3& dir, RaycastHit& hit, float maxDistance,
                           unsigned mask, bool debugLine) {
    return Raycast(Ray{startPoint, dir}, hit, maxDistance, mask, debugLine);
}
bool PhysicsTools::Raycast(const Vector3& startPoint, const Vector3& dir, float maxDistance, unsigned mask,
                           bool debugLine) {
    return Raycast(Ray{startPoint, dir}, maxDistance, mask, debugLine);
}
bool PhysicsTools::Raycast(const Line& line, RaycastHit& hit, float maxDistance, unsigned mask,
                           bool debugLine) {
    return Raycast(Ray{line.from, line.direction()}, hit, maxDistance, mask, debugLine);
}

}  // namespace Module
