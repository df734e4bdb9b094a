#include "engine/render/MeshRenderer.h"

#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawn.h"

namespace Engine {

static std::vector<MeshRenderer*> enabledOnes;

MeshRenderer::MeshRenderer() = default;
MeshRenderer::~MeshRenderer() = default;

void MeshRenderer::OnEnabled() {
    bounds.reset();
    enabledOnes.push_back(this);
    Drawn::Add(*this);
}

void MeshRenderer::OnDisabled() {
    std::erase(enabledOnes, this);
    Drawn::Remove(*this);
    if (std::exchange(visible, false)) onVisible(false);
}

void MeshRenderer::Rebuild() {
    bounds.reset();
    Drawn::Remove(*this);
    if (isActiveAndEnabled()) Drawn::Add(*this);
}

static float MeshRenderer::*FindNumber(const std::string& name) {
    float MeshRenderer::*found = nullptr;
    ForEachField<MeshRenderer>([&](const char* field, auto pointer) {
        if constexpr (std::is_same_v<decltype(pointer), float MeshRenderer::*>)
            if (name == field) found = pointer;
    });
    return found;
}

void MeshRenderer::Value(const std::string& name, float value) {
    if (auto number = FindNumber(name))
        this->*number = value;
    else
        others[name] = value;
}

float MeshRenderer::Value(const std::string& name) const {
    if (auto number = FindNumber(name)) return this->*number;
    auto other = others.find(name);
    return other == others.end() ? 0 : other->second;
}

MeshRenderer::Ball MeshRenderer::Around() {
    if (!bounds) bounds = mesh ? mesh->bounds() : Bounds{};
    Vector3 size = transform().lossyScale();
    return {transform().TransformPoint(bounds->center),
            bounds->size.Length() / 2 * std::max({std::abs(size.x), std::abs(size.y), std::abs(size.z)})};
}

Bounds MeshRenderer::BoxAround() {
    Vector3 middle = Around().middle, half = bounds->size * 0.5f;
    auto& m = transform().localToWorld().m;
    auto reach = [&](const float* row) {
        return std::abs(row[0]) * half.x + std::abs(row[1]) * half.y + std::abs(row[2]) * half.z;
    };
    return {middle, Vector3(reach(m[0]), reach(m[1]), reach(m[2])) * 2};
}

void MeshRenderer::NoticeVisible() {
    std::vector<std::pair<Ref<MeshRenderer>, bool>> changed;
    for (MeshRenderer* renderer : enabledOnes) {
        if (renderer->onVisible.Empty() && !renderer->visible) continue;
        auto [middle, radius] = renderer->Around();
        const std::string& layer = Layers::NameOf(renderer->sceneObject().layer);
        bool seen = false;
        for (Camera* camera : Camera::all())
            seen = seen || (!camera->target && camera->Draws(layer) && camera->Sees(middle, radius));
        if (seen != renderer->visible) changed.push_back({Ref<MeshRenderer>(renderer), seen});
    }
    for (auto& [renderer, seen] : changed) {  // a handler may well destroy the next one
        if (!renderer) continue;
        renderer->visible = seen;
        renderer->onVisible(seen);
    }
}

}  // namespace Engine
