#pragma once

#include <vector>

#include "engine/math/Vector.h"

namespace Engine {

enum class PathStatus { Complete, Partial, Invalid };

// Corners from start to goal. Partial: the goal cannot be reached, the way ends as near to it as it can.
struct NavPath {
    PathStatus status = PathStatus::Invalid;
    std::vector<Vector3> corners;
};

// Questions about the ground that puppets walk on. It is made by the scene's NavMesh; without one every
// answer is no. A mask of areas (bit n for area n) leaves out ground that the asker does not walk on.
class Navigation {
public:
    static constexpr unsigned everywhere = 0xffff;

    static bool isReady();
    static bool isGrowing();  // what stretches came or went will change the answers in some frames
    // The nearest place on the mesh within this reach.
    static bool FindNearest(const Vector3& point, float reach, Vector3& found, unsigned areas = everywhere);
    // False when there is no way at all. The path keeps its memory for the next question.
    static bool FindPath(const Vector3& from, const Vector3& to, NavPath& path, unsigned areas = everywhere);
    // Straight ahead on the mesh; false when an edge stands in the way, which is where `end` then is.
    static bool IsFree(const Vector3& from, const Vector3& to, Vector3& end, unsigned areas = everywhere);
    static bool FindEdge(const Vector3& from, float reach, Vector3& edge, unsigned areas = everywhere);
    static std::vector<Vector3> DebugLines();  // two points a line

    // By the frame: cuts and heals the mesh, answers agents and moves them.
    static void Update(float scaledSeconds);
    static void Clear();
};

void AddNavigationClasses();

}  // namespace Engine
