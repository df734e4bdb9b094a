#pragma once

#include <map>
#include <optional>

#include "engine/asset/Mesh.h"
#include "engine/object/Callback.h"
#include "engine/object/Component.h"
#include "engine/render/Material.h"

namespace Engine {

// Draws a mesh at its object's place. Colour and effects belong to this object alone; the material is shared
// and never written.
class MeshRenderer : public Component {
    LAMPLIT_OBJECT(MeshRenderer, (Component), mesh, material, tint, castsShadow, dissolve, flash, glow, frost,
                   _alpha)

public:
    MeshRenderer();
    ~MeshRenderer() override;

    Pin<Mesh> mesh;
    Pin<Material> material;  // instead of the mesh's own
    Color tint;
    bool castsShadow = true;
    float dissolve = 0;  // 0 whole, 1 gone
    float flash = 0;     // lit up for a moment
    float glow = 1;      // of surfaces lit from within
    float frost = 0;
    float _alpha = 1;

    // After a change of mesh or material while shown.
    void Rebuild();

    // The numbers above by name, and others that only those who wrote them read.
    void Value(const std::string& name, float value);
    float Value(const std::string& name) const;

    // Raised when it comes before a camera that draws to the screen, and when none has it there any more.
    // Things hidden behind others count as visible, and all is the same without a window.
    Event<bool> onVisible;

    void OnEnabled() override;
    void OnDisabled() override;

    static void NoticeVisible();  // by the renderer, once a frame

private:
    friend class Drawn;
    struct Device;
    struct Ball {
        Vector3 middle;
        float radius = 0;
    };
    // Nothing of it lies outside, in the world.
    Ball Around();
    Bounds BoxAround();

    std::unique_ptr<Device> device;
    std::map<std::string, float> others;
    bool visible = false;
    std::optional<Bounds> bounds;  // of the mesh, once somebody asked
};

}  // namespace Engine
