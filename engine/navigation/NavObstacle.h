#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

namespace Engine {

// While enabled, an upright box that nobody walks through: a closed door, a jar.
class NavObstacle : public Component {
    LAMPLIT_OBJECT(NavObstacle, (Component), center, size)

public:
    Vector3 center, size{1, 2, 1};

    void OnEnabled() override;
    void OnDisabled() override;

    struct Box { Vector3 middle, half; float heading; };
    Box box() const;
    static const std::vector<NavObstacle*>& all();

private:
    friend class NavMesh;
    friend class Navigation;
    friend class NavTiles;
    Box placed;  // as cut into the mesh
};

}  // namespace Engine
