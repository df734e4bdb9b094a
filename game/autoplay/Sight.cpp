#include "game/autoplay/Sight.h"

#include "engine/asset/Assets.h"
#include "game/autoplay/StretchVisitor.h"

namespace Autoplay {

// Of sheets, clouds and glows one sees what is behind.
static bool IsSolid(const MeshRenderer& renderer, const MeshSection& section) {
    auto material = renderer.material          ? renderer.material
                    : section.material.empty() ? nullptr
                                               : Assets::Get<Material>(section.material);
    return !material || material->surface != Surface::Sheet;
}

Sight::Sight(const Vector3& eyes, const SceneObject& own, float reach) : reach(reach) {
    for (auto& renderer : Everywhere<MeshRenderer>()) {
        auto& object = renderer->sceneObject();
        bool isDrawn = renderer->mesh && renderer->enabled() && object.activeInHierarchy();
        if (!isDrawn || object.IsPartOf(own)) continue;
        Bounds bounds = renderer->mesh->bounds();
        auto& place = object.transform();
        Vector3 scale = place.lossyScale();
        Thing thing{renderer.Get(),
                    place.TransformPoint(bounds.center),
                    bounds.size.Length() / 2 * std::max({scale.x, scale.y, scale.z}),
                    {}};
        if ((thing.middle - eyes).Length() > reach + thing.radius) continue;
        for (auto& section : renderer->mesh->sections)
            if (IsSolid(*renderer, section))
                for (auto index : section.indices)
                    thing.corners.push_back(place.TransformPoint(section.vertices[index].position));
        things.push_back(std::move(thing));
    }
}

// Where the ray meets the triangle, from either side; below 0 when it doesn't.
static float Meet(const Ray& ray, const Vector3* corners) {
    Vector3 one = corners[1] - corners[0], other = corners[2] - corners[0];
    Vector3 across = Vector3::Cross(ray.direction, other);
    float size = Vector3::Dot(one, across);
    if (std::abs(size) < 1e-9f) return -1;
    Vector3 from = ray.origin - corners[0], up = Vector3::Cross(from, one);
    float u = Vector3::Dot(from, across) / size, v = Vector3::Dot(ray.direction, up) / size;
    return u < 0 || v < 0 || u + v > 1 ? -1 : Vector3::Dot(other, up) / size;
}

Sight::Hit Sight::Look(const Ray& ray, const SceneObject* only) const {
    Hit nearest{nullptr, reach};
    for (auto& thing : things) {
        if (only && &thing.renderer->sceneObject() != only) continue;
        Vector3 way = thing.middle - ray.origin;
        if (Vector3::Cross(way, ray.direction).Length() > thing.radius) continue;
        for (size_t i = 0; i + 2 < thing.corners.size(); i += 3) {
            float distance = Meet(ray, &thing.corners[i]);
            if (distance > 0 && distance < nearest.distance) nearest = {thing.renderer, distance};
        }
    }
    return nearest;
}

}  // namespace Autoplay
