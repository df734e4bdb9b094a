#pragma once

#include "engine/asset/Mesh.h"
#include "engine/object/Component.h"
#include "engine/render/Material.h"

namespace Engine {

// Base of what lays its triangles anew for each picture: particles, trails, soft shadows.
class LiveRenderer : public Component {
    LAMPLIT_OBJECT(LiveRenderer, (Component), material)

public:
    Pin<Material> material;

    struct Eye {
        Vector3 position, right, up, forward;
    };
    // Adds its quads, four corners each, in world space.
    virtual void Lay(std::vector<MeshVertex>& corners, const Eye& eye) const = 0;

    static const std::vector<LiveRenderer*>& all();  // the enabled ones
    // The colour as it is seen on screen.
    static MeshVertex Corner(const Vector3& at, const Vector3& normal, Vector2 uv, const Color& color);
    static void AddQuad(std::vector<MeshVertex>& corners, const Vector3& middle, const Vector3& right,
                        const Vector3& up, const Color& color);

    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace Engine
