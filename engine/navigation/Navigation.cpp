#include "engine/navigation/Navigation.h"

#include "engine/math/Scalar.h"
#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavTiles.h"
#include "engine/object/Classes.h"
#include "engine/object/Log.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"

namespace Engine {

static std::vector<NavObstacle*> obstacles;
static std::vector<NavAgent*> agents;
static const NavMesh* builder = nullptr;

void NavMesh::Build() {
    std::vector<Vector3> triangles;
    for (auto& collider : Physics::Scenery())
        for (auto& corner : collider->Triangles()) triangles.push_back(collider->transform().TransformPoint(corner));
    if (triangles.empty()) return Log::Warning("there is no scenery to walk on");
    for (NavObstacle* obstacle : obstacles) obstacle->placed = obstacle->box();
    NavTiles::now = std::make_unique<NavTiles>(*this, std::move(triangles));
    builder = this;
}

void NavMesh::OnDestroyed() {
    if (builder == this) NavTiles::now.reset(), builder = nullptr;
}

bool Navigation::isReady() { return NavTiles::now != nullptr; }

static dtPolyRef Polygon(const Vector3& point, float reach, Vector3& on) {
    if (!NavTiles::now) return 0;
    float around[3] = {reach, std::max(reach, 1.0f), reach};
    dtPolyRef polygon = 0;
    NavTiles::now->query->findNearestPoly(&point.x, around, &NavTiles::now->filter, &polygon, &on.x);
    return polygon;
}

bool Navigation::FindNearest(const Vector3& point, float reach, Vector3& found) { return Polygon(point, reach, found) != 0; }

PathStatus Navigation::FindPath(const Vector3& from, const Vector3& to, std::vector<Vector3>& corners) {
    corners.clear();
    Vector3 start, end;
    dtPolyRef first = Polygon(from, 1, start), last = Polygon(to, 1, end);
    if (!first) return PathStatus::Invalid;
    bool offMesh = !last;
    if (offMesh && !(last = Polygon(to, 60, end))) return PathStatus::Invalid;
    static std::vector<dtPolyRef> polygons(512);
    int count = 0;
    auto& tiles = *NavTiles::now;
    tiles.query->findPath(first, last, &start.x, &end.x, &tiles.filter, polygons.data(), &count, int(polygons.size()));
    if (!count) return PathStatus::Invalid;
    bool complete = polygons[size_t(count - 1)] == last;
    if (!complete) tiles.query->closestPointOnPoly(polygons[size_t(count - 1)], &end.x, &end.x, nullptr);
    corners.resize(128);
    int points = 0;
    tiles.query->findStraightPath(&start.x, &end.x, polygons.data(), count, &corners[0].x, nullptr, nullptr, &points, int(corners.size()));
    corners.resize(size_t(points));
    return complete && !offMesh ? PathStatus::Complete : PathStatus::Partial;
}

bool Navigation::IsFree(const Vector3& from, const Vector3& to, Vector3& end) {
    Vector3 start;
    end = from;
    dtPolyRef polygon = Polygon(from, 1, start);
    if (!polygon) return false;
    float part = 0;
    Vector3 normal;
    dtPolyRef path[64];
    int count = 0;
    auto& tiles = *NavTiles::now;
    tiles.query->raycast(polygon, &start.x, &to.x, &tiles.filter, &part, &normal.x, path, &count, 64);
    end = Vector3::Lerp(start, to, std::min(part, 1.0f));
    return part >= 1;
}

bool Navigation::FindEdge(const Vector3& from, float reach, Vector3& edge) {
    Vector3 start, normal;
    dtPolyRef polygon = Polygon(from, 1, start);
    float distance = reach;
    if (!polygon) return false;
    auto& tiles = *NavTiles::now;
    tiles.query->findDistanceToWall(polygon, &start.x, reach, &tiles.filter, &distance, &edge.x, &normal.x);
    return distance < reach;
}

std::vector<Vector3> Navigation::DebugLines() {
    std::vector<Vector3> lines;
    if (!NavTiles::now) return lines;
    const dtNavMesh& mesh = *NavTiles::now->mesh;
    for (int i = 0; i < mesh.getMaxTiles(); i++) {
        const dtMeshTile* tile = mesh.getTile(i);
        for (int k = 0; tile->header && k < tile->header->polyCount; k++) {
            const dtPoly& polygon = tile->polys[k];
            auto corner = [&](int n) { const float* v = &tile->verts[polygon.verts[n % polygon.vertCount] * 3]; return Vector3{v[0], v[1] + 0.05f, v[2]}; };
            for (int n = 0; n < polygon.vertCount; n++) lines.push_back(corner(n)), lines.push_back(corner(n + 1));
        }
    }
    return lines;
}

void Navigation::Update(float seconds) {
    if (auto& tiles = NavTiles::now) {
        for (NavObstacle* obstacle : obstacles) {  // a door that swings takes its hole along
            auto box = obstacle->box();
            if (Vector3::Distance(box.middle, obstacle->placed.middle) < 0.05f && std::abs(DeltaAngle(box.heading, obstacle->placed.heading)) < 4) continue;
            tiles->Mark(obstacle->placed);
            tiles->Mark(box);
            obstacle->placed = box;
        }
        tiles->Heal(1);
    }
    for (NavAgent* agent : std::vector(agents)) agent->Step(seconds);
}

void Navigation::Clear() {
    NavTiles::now.reset();
    builder = nullptr;
}

const std::vector<NavObstacle*>& NavObstacle::all() { return obstacles; }

NavObstacle::Box NavObstacle::box() const {
    Vector3 scale = transform().lossyScale();
    return {transform().TransformPoint(center), size * scale * 0.5f, transform().eulerAngles().y};
}

void NavObstacle::OnEnabled() {
    placed = box();
    obstacles.push_back(this);
    if (NavTiles::now) NavTiles::now->Mark(placed);
}

void NavObstacle::OnDisabled() {
    std::erase(obstacles, this);
    if (NavTiles::now) NavTiles::now->Mark(placed);
}

void NavAgent::OnEnabled() { agents.push_back(this); }

void NavAgent::OnDisabled() {
    std::erase(agents, this);
    ResetPath();
}

Vector3 NavAgent::place() const { return transform().position(); }

bool NavAgent::isOnMesh() const {
    Vector3 on;
    return isActiveAndEnabled() && Navigation::FindNearest(place(), 0.5f, on);
}

bool NavAgent::SetDestination(const Vector3& to) {
    goal = to;
    pending = isActiveAndEnabled() && Navigation::isReady();
    return pending;
}

void NavAgent::SetPath(std::vector<Vector3> corners) {
    way = std::move(corners);
    next = 0;
    pending = false;
    status = way.empty() ? PathStatus::Invalid : PathStatus::Complete;
    if (!way.empty()) goal = way.back();
}

void NavAgent::ResetPath() {
    way.clear();
    next = 0;
    pending = false;
    moving = {};
}

bool NavAgent::Warp(const Vector3& to) {
    Vector3 on;
    ResetPath();
    if (!Navigation::FindNearest(to, 1, on)) return false;
    transform().position(on);
    return true;
}

float NavAgent::remainingDistance() const {
    if (pending) return std::numeric_limits<float>::infinity();
    float sum = 0;
    Vector3 at = place();
    for (size_t i = next; i < way.size(); i++) {
        sum += Vector3::Distance({at.x, 0, at.z}, {way[i].x, 0, way[i].z});
        at = way[i];
    }
    return sum;
}

void NavAgent::Plan() {
    pending = false;
    status = Navigation::FindPath(place(), goal, way);
    next = way.size() > 1 ? 1 : way.size();
}

void NavAgent::Step(float seconds) {
    if (pending) Plan();
    moving = {};
    if (isStopped || !hasPath() || seconds <= 0) return;
    float left = remainingDistance();
    if (left <= stoppingDistance + 0.01f) return ResetPath();
    float pace = speed * (autoBraking ? std::min(1.0f, 0.25f + left / 0.5f) : 1), reach = std::min(pace * seconds, left - stoppingDistance);
    Vector3 start = place(), at = start;
    while (reach > 0 && next < way.size()) {
        Vector3 to = way[next], flat{to.x - at.x, 0, to.z - at.z};
        float distance = flat.Length();
        if (distance > reach) {
            at += flat * (reach / distance);
            break;
        }
        reach -= distance;
        at = {to.x, at.y, to.z};
        next++;
    }
    Vector3 on;
    if (Navigation::FindNearest(at, 0.6f, on)) at.y = on.y;
    transform().position(at);
    moving = (at - start) / seconds;
}

void AddNavigationClasses() {
    Classes::Add<NavMesh>();
    Classes::Add<NavObstacle>();
    Classes::Add<NavAgent>();
}

}  // namespace Engine
