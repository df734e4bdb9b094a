#pragma once

#include <vector>

#include "engine/math/Shapes.h"
#include "engine/object/Component.h"

namespace Engine {

enum class PathStatus { Complete, Partial, Invalid };

// The ground that puppets walk on. Made of tiles from all still scenery when its component starts; obstacles cut holes.
class NavMesh : public Component {
    LAMPLIT_OBJECT(NavMesh, (Component), radius, height, climb, slope, cell)

public:
    static constexpr int stepOrder = 100;  // when the scenery has been built
    float radius = 0.35f, height = 1.7f, climb = 0.32f, slope = 45;  // of whoever walks
    float cell = 0.15f;                                             // how finely it looks

    void Build();
    void OnStart() override { Build(); }
    void OnDestroyed() override;
};

class Navigation {
public:
    static bool isReady();
    // The nearest place on the mesh within this reach.
    static bool FindNearest(const Vector3& point, float reach, Vector3& found);
    // Corners from start to goal into `corners`, which keeps its memory. Partial: the goal cannot be reached, the way
    // ends as near as it can.
    static PathStatus FindPath(const Vector3& from, const Vector3& to, std::vector<Vector3>& corners);
    // Straight ahead on the mesh; false when an edge stands in the way, which is where `end` then is.
    static bool IsFree(const Vector3& from, const Vector3& to, Vector3& end);
    static bool FindEdge(const Vector3& from, float reach, Vector3& edge);
    static std::vector<Vector3> DebugLines();

    static void Update(float scaledSeconds);  // by the frame: cuts and heals the mesh, answers agents and moves them
    static void Clear();
};

void AddNavigationClasses();

}  // namespace Engine
