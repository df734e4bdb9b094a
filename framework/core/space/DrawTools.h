#pragma once

#include "framework/core/objects/Tools.h"

namespace Module {
using namespace Engine;

// Figures drawn into the world for developers. Circles lie in the first two axes of their rotation, angles
// are degrees.
namespace DrawTools {

using Tools::GetCorners;
Vector3 GetCirclePos(float angle, const Quaternion& rotation, float radius);
// An arc of this many degrees around the first axis; with its two edges it is a sector. Nothing for 0 and for
// 360.
void DrawCircle(const Vector3& center, const Quaternion& rotation, float radius, float maxDig,
                const Color& color);
void DrawSector(const Vector3& center, const Quaternion& rotation, float radius, float maxDig,
                const Color& color);
void DrawCircle(const Vector3& center, const Quaternion& rotation, float radius, const Color& color);

void OnDrawFarView(const std::array<Vector3, 4>& corners);
void OnDrawConeOfCameraVision(const std::array<Vector3, 4>& from, const std::array<Vector3, 4>& corners);
void DrawCameraView(const Transform& eye, float viewAngle, float aspect, float distance, float nearDistance);

}  // namespace DrawTools
}  // namespace Module
