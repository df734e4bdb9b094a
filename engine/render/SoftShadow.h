#pragma once

#include "engine/render/LiveRenderer.h"

namespace Engine {

// A soft dark disc on the ground under something that moves, whose shadow the moon's map then leaves out.
// Belongs on the object that stands on the ground.
class SoftShadow : public LiveRenderer {
    LAMPLIT_OBJECT(SoftShadow, (LiveRenderer), radius, strength, below)

public:
    float radius = 0.5f;
    float strength = 0.9f;
    Ref<Transform> below;  // what it follows over the ground; without it, its own object

    void Lay(std::vector<MeshVertex>& corners, const Eye& eye) const override;
    void OnEnabled() override;
};

}  // namespace Engine
