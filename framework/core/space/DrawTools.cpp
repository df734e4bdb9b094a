/*
 * Draws arcs, sectors, circles and camera views as debug lines. Curves are chains of chords
 * between points from GetCirclePos, and a camera view is two outlines joined corner by corner. No
 * duration is passed on, so the lines last one frame and the caller has to draw again in the next.
 */
#include "framework/core/space/DrawTools.h"

#include <cmath>

#include "engine/math/Scalar.h"
#include "framework/core/objects/Tools.h"
#include "framework/core/run/GameDebug.h"

namespace Module::DrawTools {

// Angle 0 lies on the first axis of the rotation and 90 on the second: radius 2 at 90 degrees
// gives about (0, 2, 0) before the rotation.
Vector3 GetCirclePos(float angle, const Quaternion& rotation, float radius) {
    return rotation * Vector3{std::cos(angle * toRadians) * radius, std::sin(angle * toRadians) * radius, 0};
}

// Returns the last point.
static Vector3 Arc(const Vector3& center, const Quaternion& rotation, float radius, float from, float to,
                   const Color& color) {
    constexpr float step = 5;
    Vector3 before = center + GetCirclePos(from, rotation, radius);
    // The end is included, so 0 to 360 makes 72 chords and the last one closes the circle.
    for (float angle = from + step; angle <= to; angle += step) {
        Vector3 point = center + GetCirclePos(angle, rotation, radius);
        GameDebug::DrawLine(before, point, color);
        before = point;
    }
    return before;
}

void DrawCircle(const Vector3& center, const Quaternion& rotation, float radius, float maxDig,
                const Color& color) {
    // The span is halved to both sides of the first axis: 90 runs from -45 to 45 in 18 chords.
    if (maxDig > 0 && maxDig < 360) Arc(center, rotation, radius, -maxDig / 2, maxDig / 2, color);
}

void DrawSector(const Vector3& center, const Quaternion& rotation, float radius, float maxDig,
                const Color& color) {
    if (maxDig <= 0 || maxDig >= 360) return;
    GameDebug::DrawLine(center, center + GetCirclePos(-maxDig / 2, rotation, radius), color);
    // The second edge goes to the point where the arc stopped, so the two meet even when the span
    // is no multiple of the step: 12 degrees run from -6 over -1 to 4.
    GameDebug::DrawLine(center, Arc(center, rotation, radius, -maxDig / 2, maxDig / 2, color), color);
}

void DrawCircle(const Vector3& center, const Quaternion& rotation, float radius, const Color& color) {
    Arc(center, rotation, radius, 0, 360, color);
}

void OnDrawFarView(const std::array<Vector3, 4>& corners) {
    // Suits corners that come in two rows. The plain order 0, 1, 2, 3 would then draw two
    // diagonals instead of two sides.
    constexpr int outline[] = {0, 1, 3, 2, 0};
    for (int i = 0; i < 4; i++) GameDebug::DrawLine(corners[outline[i]], corners[outline[i + 1]], {});
}

void OnDrawConeOfCameraVision(const std::array<Vector3, 4>& from, const std::array<Vector3, 4>& corners) {
    // Joins equal indices, so both arrays must list their corners in the same order.
    for (int i = 0; i < 4; i++) GameDebug::DrawLine(from[i], corners[i], {});
}

void DrawCameraView(const Transform& eye, float viewAngle, float aspect, float distance, float nearDistance) {
    auto far = Tools::GetCorners(eye, viewAngle, aspect, distance),
         near = Tools::GetCorners(eye, viewAngle, aspect, nearDistance);
    OnDrawFarView(far);
    OnDrawFarView(near);
    OnDrawConeOfCameraVision(near, far);
}

}  // namespace Module::DrawTools
