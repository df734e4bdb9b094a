#include "engine/render/SoftShadow.h"

#include "engine/asset/Assets.h"
#include "engine/object/SceneObject.h"

namespace Engine {

void SoftShadow::OnEnabled() {
    if (!material) material = Assets::Get<Material>("Materials/Shade.mat");
    LiveRenderer::OnEnabled();
}

void SoftShadow::Lay(std::vector<MeshVertex>& corners, const Eye& eye) const {
    float size = 2.4f * radius * transform().lossyScale().x;  // its picture fades long before its edge
    Vector3 at = transform().position() + Vector3::up * 0.02f;
    if (below) at.x = below->position().x, at.z = below->position().z;
    AddQuad(corners, at, Vector3::right * size, Vector3::forward * size, {0, 0, 0, strength});
}

}  // namespace Engine
