#pragma once

#include <map>

#include "engine/asset/Mesh.h"
#include "engine/object/Component.h"
#include "engine/render/Material.h"

namespace Engine {

// Draws a mesh at its object's place. Colour and effects belong to this object alone; the material is shared and
// never written.
class MeshRenderer : public Component {
    LAMPLIT_OBJECT(MeshRenderer, (Component), mesh, material, tint, castsShadow, dissolve, flash, glow, frost, _alpha)

public:
    MeshRenderer();
    ~MeshRenderer() override;

    Pin<Mesh> mesh;
    Pin<Material> material;  // instead of the mesh's own
    Color tint;
    bool castsShadow = true;
    float dissolve = 0;      // 0 whole, 1 gone
    float flash = 0;         // lit up for a moment
    float glow = 1;          // of surfaces lit from within
    float frost = 0;
    float _alpha = 1;

    // After a change of mesh or material while shown.
    void Rebuild();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Drawn;
    struct Device;
    std::unique_ptr<Device> device;
};

}  // namespace Engine
