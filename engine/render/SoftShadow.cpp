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
    AddQuad(corners, transform().position() + Vector3::up * 0.02f, Vector3::right * size,
            Vector3::forward * size, {0, 0, 0, strength});
}

}  // namespace Engine
