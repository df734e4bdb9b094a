#include "engine/navigation/Navigation.h"

#include <recastnavigation/DetourNode.h>

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavMesh.h"
#include "engine/navigation/NavTiles.h"
#include "engine/object/Classes.h"
#include "engine/time/Pace.h"

namespace Engine {

// Whoever asks may stand in a doorway's margin, or name a point at somebody's chest.
static const Vector3 besideMesh{0.7f, 2, 0.7f};

bool Navigation::isReady() {
    return NavTiles::now != nullptr;
}

bool Navigation::isGrowing() {
    return NavTiles::next != nullptr;
}

bool Navigation::FindNearest(const Vector3& point, float reach, Vector3& found, unsigned areas) {
    return isReady() && NavTiles::now->Nearest(point, {reach, std::max(reach, 1.0f), reach}, areas, found);
}

// After a search that has been everywhere that can be reached: the place nearest to the goal.
static dtPolyRef NearestReached(const NavTiles& tiles, const Vector3& goal, Vector3& nearest) {
    const dtNodePool& reached = *tiles.query->getNodePool();
    dtPolyRef found = 0;
    float least = std::numeric_limits<float>::max();
    for (int i = 1; i <= reached.getNodeCount(); i++) {
        Vector3 on;
        dtPolyRef polygon = reached.getNodeAtIdx(unsigned(i))->id;
        tiles.query->closestPointOnPoly(polygon, &goal.x, &on.x, nullptr);
        float distance = (on - goal).SquaredLength();
        if (distance < least) least = distance, found = polygon, nearest = on;
    }
    return found;
}

bool Navigation::FindPath(const Vector3& from, const Vector3& to, NavPath& path, unsigned areas) {
    path.corners.clear();
    path.status = PathStatus::Invalid;
    if (!isReady()) return false;
    NavTiles& tiles = *NavTiles::now;
    Vector3 start, end;
    dtPolyRef first = tiles.Nearest(from, besideMesh, areas, start),
              last = tiles.Nearest(to, besideMesh, areas, end);
    if (!first) return false;
    bool complete = last != 0;
    for (float reach : {5.0f, 200.0f})
        if (!last) last = tiles.Nearest(to, Vector3::one * reach, areas, end);
    if (!last) return false;

    static std::vector<dtPolyRef> polygons(1024);
    int count = 0, points = 0;
    dtQueryFilter filter = NavTiles::Only(areas);
    auto search = [&] {
        tiles.query->findPath(first, last, &start.x, &end.x, &filter, polygons.data(), &count,
                              int(polygons.size()));
        return count > 0;
    };
    if (!search()) return false;
    if (polygons[size_t(count) - 1] != last) {
        complete = false;
        last = NearestReached(tiles, to, end);
        if (!search()) return false;
    }
    path.corners.resize(256);
    tiles.query->findStraightPath(&start.x, &end.x, polygons.data(), count, &path.corners[0].x, nullptr,
                                  nullptr, &points, int(path.corners.size()));
    path.corners.resize(size_t(points));
    path.status = complete ? PathStatus::Complete : PathStatus::Partial;
    return points > 0;
}

bool Navigation::IsFree(const Vector3& from, const Vector3& to, Vector3& end, unsigned areas) {
    end = from;
    Vector3 start, normal;
    if (!isReady()) return false;
    NavTiles& tiles = *NavTiles::now;
    dtPolyRef polygon = tiles.Nearest(from, besideMesh, areas, start), passed[256];
    if (!polygon) return false;
    dtQueryFilter filter = NavTiles::Only(areas);
    float part = 0;
    int count = 0;
    tiles.query->raycast(polygon, &start.x, &to.x, &filter, &part, &normal.x, passed, &count, 256);
    end = Vector3::Lerp(start, to, std::min(part, 1.0f));
    if (count) tiles.query->getPolyHeight(passed[count - 1], &end.x, &end.y);
    return part >= 1;
}

bool Navigation::FindEdge(const Vector3& from, float reach, Vector3& edge, unsigned areas) {
    Vector3 start, normal;
    if (!isReady()) return false;
    NavTiles& tiles = *NavTiles::now;
    dtPolyRef polygon = tiles.Nearest(from, besideMesh, areas, start);
    if (!polygon) return false;
    dtQueryFilter filter = NavTiles::Only(areas);
    float distance = reach;
    tiles.query->findDistanceToWall(polygon, &start.x, reach, &filter, &distance, &edge.x, &normal.x);
    return distance < reach;
}

std::vector<Vector3> Navigation::DebugLines() {
    std::vector<Vector3> lines;
    if (!isReady()) return lines;
    const dtNavMesh& mesh = *NavTiles::now->mesh;
    for (int i = 0; i < mesh.getMaxTiles(); i++) {
        const dtMeshTile* tile = mesh.getTile(i);
        for (int k = 0; tile->header && k < tile->header->polyCount; k++) {
            const dtPoly& polygon = tile->polys[k];
            for (int n = 0; n < polygon.vertCount * 2; n++) {
                const float* corner = &tile->verts[polygon.verts[(n + 1) / 2 % polygon.vertCount] * 3];
                lines.push_back({corner[0], corner[1] + 0.05f, corner[2]});
            }
        }
    }
    return lines;
}

void Navigation::Update(float seconds) {
    constexpr size_t grown = 16;  // tiles a frame, always as many, or the game would go another way each time
    NavMesh::ReplaceLost();
    if (isGrowing() && !NavTiles::next->Grow(grown)) NavTiles::now = std::move(NavTiles::next);
    if (!isReady()) return;
    NavTiles::FollowObstacles();
    NavTiles::now->Heal(Sixtieths(seconds));
    NavAgent::UpdateAll(seconds);
}

void Navigation::Clear() {
    NavTiles::now.reset();
    NavTiles::next.reset();
}

void NavObstacle::OnEnabled() {
    NavTiles::Add(*this);
}
void NavObstacle::OnDisabled() {
    NavTiles::Remove(*this);
}

void AddNavigationClasses() {
    Classes::Add<NavMesh, NavArea, NavObstacle, NavAgent>();
}

}  // namespace Engine
