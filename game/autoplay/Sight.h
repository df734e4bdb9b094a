#pragma once

#include "engine/render/MeshRenderer.h"

// What somebody has before his eyes, by rays against the triangles that are drawn: the same without a window.
namespace Autoplay {

using namespace Engine;

class Sight {
public:
    struct Hit {
        const MeshRenderer* what = nullptr;  // absent: nothing within reach
        float distance;
    };
    // All that is drawn so near to these eyes now, but for what belongs to `own`.
    Sight(const Vector3& eyes, const SceneObject& own, float reach);
    Hit Look(const Ray& ray, const SceneObject* only = nullptr) const;

private:
    struct Thing {
        const MeshRenderer* renderer;
        Vector3 middle;
        float radius;
        std::vector<Vector3> corners;  // three a triangle
    };
    const float reach;
    std::vector<Thing> things;
};

}  // namespace Autoplay
