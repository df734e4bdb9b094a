#include "engine/render/LiveRenderer.h"

namespace Engine {

static std::vector<LiveRenderer*> renderers;

const std::vector<LiveRenderer*>& LiveRenderer::all() {
    return renderers;
}

void LiveRenderer::OnEnabled() {
    renderers.push_back(this);
}
void LiveRenderer::OnDisabled() {
    std::erase(renderers, this);
}

MeshVertex LiveRenderer::Corner(const Vector3& at, const Vector3& normal, Vector2 uv, const Color& color) {
    return {at, normal, uv, Color(color.r * color.r, color.g * color.g, color.b * color.b, color.a)};
}

void LiveRenderer::AddQuad(std::vector<MeshVertex>& corners, const Vector3& middle, const Vector3& right,
                           const Vector3& up, const Color& color) {
    // Towards who sees it the right way round, also of a spark that is next to nothing.
    Vector3 normal = Vector3::Cross(up.Normalized(), right.Normalized()).Normalized();
    corners.push_back(Corner(middle - right - up, normal, {0, 1}, color));
    corners.push_back(Corner(middle + right - up, normal, {1, 1}, color));
    corners.push_back(Corner(middle + right + up, normal, {1, 0}, color));
    corners.push_back(Corner(middle - right + up, normal, {0, 0}, color));
}

}  // namespace Engine
