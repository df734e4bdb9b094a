#include "framework/kit/EyeSight.h"

#include <algorithm>

#include "engine/math/Scalar.h"
#include "framework/core/space/DrawTools.h"

namespace Module {

static bool AnyContains(const std::vector<Pin<IEyeSight>>& sights, const Vector3& point) {
    return std::any_of(sights.begin(), sights.end(), [&](auto& one) { return one->ContainPoint(point); });
}

bool IEyeSight::Included(const Vector3& point) const {
    return AnyContains(includeSights, point);
}
bool IEyeSight::Excluded(const Vector3& point) const {
    return AnyContains(excludeSights, point);
}
bool IEyeSight::ContainPoint(const Vector3& point) const {
    return !isBlind() && Included(point) && !Excluded(point);
}
void IEyeSight::DrawGizmos(const Color& color) const {
    if (isBlind()) return;
    for (auto& sight : includeSights) sight->DrawGizmos(color);
}

// What is cut out counts only where something was added.
bool EyeSight::ContainPoint(const Vector3& point) const {
    if (isBlind() || !transform) return false;
    if (includeSights.empty()) return Inside(point);
    return (Inside(point) || Included(point)) && !Excluded(point);
}

bool ConicalEyeSight::Inside(const Vector3& point) const {
    Vector3 seen = transform->InverseTransformDirection(point - transform->position());
    float height = seen.z * std::tan(viewAngle * 0.5f * toRadians);
    return nearDistance > 0 && seen.z > nearDistance && seen.z < viewDistance && std::abs(seen.y) < height &&
           std::abs(seen.x) < height * aspect;
}
void ConicalEyeSight::DrawGizmos(const Color& color) const {
    IEyeSight::DrawGizmos(color);
    if (!isBlind() && transform)
        DrawTools::DrawCameraView(*transform, viewAngle, aspect, viewDistance, nearDistance);
}

bool DistanceEyeSight::Inside(const Vector3& point) const {
    Vector3 way = point - center();
    if (way.SquaredLength() > distance * distance) return false;
    way.y = 0;
    return Vector3::Angle(way, transform->forward()) <= viewAngle * 0.5f;
}
void DistanceEyeSight::DrawGizmos(const Color& color) const {
    IEyeSight::DrawGizmos(color);
    if (isBlind() || !transform) return;
    auto level = Quaternion::LookRotation(transform->up(), transform->right());
    DrawTools::DrawSector(center(), level, distance, viewAngle, color);
}

bool Spherical::Inside(const Vector3& point) const {
    return Vector3::Distance(center(), point) <= radius;
}
void Spherical::DrawGizmos(const Color& color) const {
    IEyeSight::DrawGizmos(color);
    if (!isBlind() && transform) DrawTools::DrawCircle(center(), transform->rotation(), radius, color);
}

Vector3 MutiEyeSight::center() const {
    if (includeSights.empty()) return {};
    Vector3 middle = includeSights[0]->center();
    for (auto& sight : includeSights) middle = (middle + sight->center()) * 0.5f;
    return middle + offset;
}

}  // namespace Module
