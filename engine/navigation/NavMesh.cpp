#include "engine/navigation/NavMesh.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/navigation/NavTiles.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Log.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"

namespace Engine {

static const NavMesh* builder = nullptr;
static bool isLost = false;

void NavMesh::OnStart() {
    isLost || !NavTiles::now ? Build() : Grow();
}

void NavMesh::Build() {
    Grow();
    if (!NavTiles::next) return;
    NavTiles::next->Grow(SIZE_MAX);
    NavTiles::now = std::move(NavTiles::next);
}

// Whoever stands further off has lost a decimal point, and so much ground would fill the memory.
constexpr float farthest = 1000;

static bool IsNear(const Transform& here, const std::vector<Vector3>& corners) {
    return std::ranges::all_of(corners, [from = here.position()](auto& corner) {
        return std::abs(corner.x - from.x) < farthest && std::abs(corner.z - from.z) < farthest;
    });
}

void NavMesh::Grow() {
    isLost = false;
    NavScenery scenery;
    for (auto& collider : Physics::Scenery(layers)) {
        SceneObject& object = collider->sceneObject();
        if (object.GetComponentInParent<NavObstacle>()) continue;
        auto marked = object.GetComponentInParent<NavArea>();
        auto area = static_cast<unsigned char>(marked ? std::clamp(marked->area, 0, 15) : 1);
        Transform& transform = collider->transform();
        std::vector<Vector3> corners = collider->Triangles();
        for (auto& corner : corners) corner = transform.TransformPoint(corner);
        if (!IsNear(this->transform(), corners)) {
            Log::Error(object.Path(), " is too far off to be walked on: more than ", farthest, " m");
            continue;
        }
        scenery.corners.insert(scenery.corners.end(), corners.begin(), corners.end());
        scenery.areas.resize(scenery.corners.size() / 3, area);
        auto box = collider.As<BoxCollider>();
        if (box && transform.up().y > 0.999f)
            scenery.solids.push_back(BoxOf(transform, box->center, box->size));
    }
    if (scenery.corners.empty()) {
        Log::Warning(sceneObject().Path(), ": there is no scenery to walk on");
        return Navigation::Clear();
    }
    NavTiles::next = std::make_unique<NavTiles>(*this, std::move(scenery));
    builder = this;
}

void NavMesh::OnDestroyed() {
    if (builder != this) return;
    builder = nullptr;
    isLost = true;
}

void NavMesh::ReplaceLost() {
    if (!std::exchange(isLost, false)) return;
    auto other = World::FindComponent<NavMesh>();
    other ? other->Grow() : Navigation::Clear();
}

}  // namespace Engine
