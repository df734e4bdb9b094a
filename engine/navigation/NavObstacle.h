#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

namespace Engine {

// While enabled, an upright box that nobody walks through: a closed door, a jar. A moved one cuts its new
// place as soon as it rests.
class NavObstacle : public Component {
    LAMPLIT_OBJECT(NavObstacle, (Component), center, size)

public:
    Vector3 center, size{1, 2, 1};

    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace Engine
