#include "engine/navigation/NavTiles.h"

#include <recastnavigation/DetourCommon.h>
#include <recastnavigation/DetourNavMeshBuilder.h>

#include <algorithm>
#include <cmath>

#include "engine/math/Scalar.h"
#include "engine/object/SceneObject.h"
#include "engine/platform/Cores.h"

namespace Engine {

std::unique_ptr<NavTiles> NavTiles::now, NavTiles::next;

namespace {

struct Hole {
    const NavObstacle* obstacle;
    NavBox cut, last;  // as it is in the mesh, and as it stood in the frame before
};
std::vector<Hole> holes;

template <auto release>
struct Freed {
    void operator()(auto* data) const { release(data); }
};
template <class T, auto release>
using Held = std::unique_ptr<T, Freed<release>>;

unsigned versions = 0;

// Ground for nobody. Recast would take nobody's ground for a low step and let people onto it.
constexpr unsigned char forbidden = 32;

int Cells(float length, float cell) {
    return int(length / cell + 0.01f);
}

}  // namespace

NavBox BoxOf(const Transform& transform, const Vector3& center, const Vector3& size) {
    Vector3 half = size * transform.lossyScale() * 0.5f;
    return {transform.TransformPoint(center),
            {std::abs(half.x), std::abs(half.y), std::abs(half.z)},
            transform.eulerAngles().y};
}

NavTiles::NavTiles(const NavMesh& settings, NavScenery seen)
    : version(++versions),
      radius(settings.radius),
      height(settings.height),
      climb(settings.climb),
      steepest(std::cos(settings.slope * toRadians)),
      cell(std::max(settings.cell, 0.05f)),
      border(int(std::ceil(radius / cell)) + 3),
      scenery(std::move(seen)) {
    low = Vector3::one * 1e9f, high = -low;
    for (auto& p : scenery.corners) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    float side = float(tileCells) * cell;
    across = std::max(1, int(std::ceil((high.x - low.x) / side)));
    deep = std::max(1, int(std::ceil((high.z - low.z) / side)));

    mesh = dtAllocNavMesh();
    query = dtAllocNavMeshQuery();
    dtNavMeshParams params{};
    params.orig[0] = low.x, params.orig[1] = low.y, params.orig[2] = low.z;
    params.tileWidth = params.tileHeight = side;
    params.maxTiles = int(dtNextPow2(unsigned(across * deep)));
    params.maxPolys = 1 << (22 - int(dtIlog2(unsigned(params.maxTiles))));
    mesh->init(&params);
    query->init(mesh, 8192);

    triangles.resize(size_t(across * deep));
    for (size_t i = 0; i + 2 < scenery.corners.size(); i += 3) {
        const Vector3 &a = scenery.corners[i], &b = scenery.corners[i + 1], &c = scenery.corners[i + 2];
        ForTiles({std::min({a.x, b.x, c.x}), 0, std::min({a.z, b.z, c.z})},
                 {std::max({a.x, b.x, c.x}), 0, std::max({a.z, b.z, c.z})},
                 [&](int tile) { triangles[size_t(tile)].push_back(int(i)); });
    }
    grounds.resize(triangles.size());
    for (auto& hole : holes)
        hole.cut = hole.last = BoxOf(hole.obstacle->transform(), hole.obstacle->center, hole.obstacle->size);
}

bool NavTiles::Grow(size_t mostTiles) {
    std::vector<int> tiles;
    for (; made < int(triangles.size()) && tiles.size() < mostTiles; made++)
        if (!triangles[size_t(made)].empty()) tiles.push_back(made);
    std::vector<Made> data(tiles.size());
    OnAllCores(int(tiles.size()), [&](int i) {
        Find(tiles[size_t(i)]);
        data[size_t(i)] = Make(tiles[size_t(i)]);
    });
    for (size_t i = 0; i < tiles.size(); i++) Put(tiles[i], data[i]);
    if (made < int(triangles.size())) return true;
    scenery = {};
    triangles = {};
    made = 0;
    return false;
}

NavTiles::~NavTiles() {
    dtFreeNavMeshQuery(query);
    dtFreeNavMesh(mesh);
}

template <class Visit>
void NavTiles::ForTiles(Vector3 from, Vector3 to, Visit visit) const {
    float side = float(tileCells) * cell, margin = float(border) * cell;
    auto tile = [&](float at, float start, int count) {
        return std::clamp(int(std::floor((at - start) / side)), 0, count - 1);
    };
    for (int z = tile(from.z - margin, low.z, deep); z <= tile(to.z + margin, low.z, deep); z++)
        for (int x = tile(from.x - margin, low.x, across); x <= tile(to.x + margin, low.x, across); x++)
            visit(z * across + x);
}

void NavTiles::Cover(const NavBox& box, float bottom, float top, rcCompactHeightfield& field) const {
    float s = std::sin(box.heading * toRadians), c = std::cos(box.heading * toRadians), corners[12];
    for (int k = 0; k < 4; k++) {
        float x = k == 0 || k == 3 ? -box.half.x : box.half.x, z = k < 2 ? -box.half.z : box.half.z;
        corners[k * 3] = box.middle.x + x * c + z * s;
        corners[k * 3 + 1] = 0;
        corners[k * 3 + 2] = box.middle.z - x * s + z * c;
    }
    rcContext context(false);
    if (bottom < top) rcMarkConvexPolyArea(&context, corners, 4, bottom, top, RC_NULL_AREA, field);
}

// The slow part, done once: from triangles to the places where one could stand.
void NavTiles::Find(int tile) {
    rcContext context(false);
    float side = float(tileCells) * cell, pad = float(border) * cell;
    int size = tileCells + border * 2;
    float from[3] = {low.x + float(tile % across) * side - pad, low.y - 0.5f,
                     low.z + float(tile / across) * side - pad};
    float to[3] = {from[0] + float(size) * cell, high.y + 0.5f, from[2] + float(size) * cell};

    Held<rcHeightfield, rcFreeHeightField> field(rcAllocHeightfield());
    rcCreateHeightfield(&context, *field, size, size, from, to, cell, cellHeight);
    int climbCells = Cells(climb, cellHeight), heightCells = int(std::ceil(height / cellHeight));
    for (int i : triangles[size_t(tile)]) {
        const Vector3 &a = scenery.corners[size_t(i)], &b = scenery.corners[size_t(i) + 1],
                      &c = scenery.corners[size_t(i) + 2];
        // The side a triangle shows does not matter, only how steep it is.
        bool flat = std::abs(Vector3::Cross(b - a, c - a).Normalized().y) >= steepest;
        unsigned char area = scenery.areas[size_t(i) / 3];
        rcRasterizeTriangle(&context, &a.x, &b.x, &c.x,
                            !flat  ? RC_NULL_AREA
                            : area ? area
                                   : forbidden,
                            *field, climbCells);
    }
    rcFilterLowHangingWalkableObstacles(&context, climbCells, *field);
    rcFilterLedgeSpans(&context, heightCells, climbCells, *field);
    rcFilterWalkableLowHeightSpans(&context, heightCells, *field);

    auto ground = std::make_unique<Ground>();
    rcBuildCompactHeightfield(&context, heightCells, climbCells, *field, ground->field);
    for (auto& box : scenery.solids)
        Cover(box, box.middle.y - box.half.y - cellHeight * 2, box.middle.y + box.half.y - climb,
              ground->field);
    ground->areas.assign(ground->field.areas, ground->field.areas + ground->field.spanCount);
    std::replace(ground->areas.begin(), ground->areas.end(), forbidden,
                 static_cast<unsigned char>(RC_NULL_AREA));
    grounds[size_t(tile)] = std::move(ground);
}

NavTiles::Made NavTiles::Make(int tile) const {
    if (!grounds[size_t(tile)] || grounds[size_t(tile)]->areas.empty()) return {};
    rcContext context(false);
    rcCompactHeightfield& field = grounds[size_t(tile)]->field;
    std::copy(grounds[size_t(tile)]->areas.begin(), grounds[size_t(tile)]->areas.end(), field.areas);
    for (auto& hole : holes)
        Cover(hole.cut, hole.cut.middle.y - hole.cut.half.y - climb, hole.cut.middle.y + hole.cut.half.y,
              field);
    rcErodeWalkableArea(&context, int(std::ceil(radius / cell - 0.01f)), field);
    rcBuildDistanceField(&context, field);
    rcBuildRegions(&context, field, border, 8, 20);

    Held<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
    rcBuildContours(&context, field, 1.2f, 40, *contours);
    if (!contours->nconts) return {};
    Held<rcPolyMesh, rcFreePolyMesh> polygons(rcAllocPolyMesh());
    Held<rcPolyMeshDetail, rcFreePolyMeshDetail> detail(rcAllocPolyMeshDetail());
    if (!rcBuildPolyMesh(&context, *contours, 6, *polygons) || !polygons->npolys) return {};
    if (!rcBuildPolyMeshDetail(&context, *polygons, field, cell * 8, 0.15f, *detail)) return {};
    for (int i = 0; i < polygons->npolys; i++)
        polygons->flags[i] = static_cast<unsigned short>(1u << polygons->areas[i]);

    dtNavMeshCreateParams params{};
    params.verts = polygons->verts, params.vertCount = polygons->nverts, params.nvp = polygons->nvp;
    params.polys = polygons->polys, params.polyCount = polygons->npolys;
    params.polyAreas = polygons->areas, params.polyFlags = polygons->flags;
    params.detailMeshes = detail->meshes;
    params.detailVerts = detail->verts, params.detailVertsCount = detail->nverts;
    params.detailTris = detail->tris, params.detailTriCount = detail->ntris;
    params.walkableHeight = height, params.walkableRadius = radius, params.walkableClimb = climb;
    params.tileX = tile % across, params.tileY = tile / across;
    rcVcopy(params.bmin, polygons->bmin);
    rcVcopy(params.bmax, polygons->bmax);
    params.cs = cell, params.ch = cellHeight, params.buildBvTree = true;
    Made made;
    dtCreateNavMeshData(&params, &made.data, &made.bytes);
    return made;
}

void NavTiles::Put(int tile, const Made& made) {
    mesh->removeTile(mesh->getTileRefAt(tile % across, tile / across, 0), nullptr, nullptr);
    if (made.data && dtStatusFailed(mesh->addTile(made.data, made.bytes, DT_TILE_FREE_DATA, 0, nullptr)))
        dtFree(made.data);
}

dtQueryFilter NavTiles::Only(unsigned areas) {
    dtQueryFilter filter;
    filter.setIncludeFlags(static_cast<unsigned short>(areas));
    return filter;
}

dtPolyRef NavTiles::Nearest(const Vector3& point, const Vector3& reach, unsigned areas, Vector3& on) const {
    dtQueryFilter filter = Only(areas);
    dtPolyRef polygon = 0;
    Vector3 found;
    query->findNearestPoly(&point.x, &reach.x, &filter, &polygon, &found.x);
    // Its search takes polygons whose frame is within reach, wherever their nearest place is.
    Vector3 way = found - point;
    if (!polygon || std::hypot(way.x, way.z) > reach.x || std::abs(way.y) > reach.y) return 0;
    on = found;
    return polygon;
}

bool NavTiles::Slide(const Vector3& from, const Vector3& to, unsigned areas, Vector3& end) const {
    dtQueryFilter filter = Only(areas);
    Vector3 start;
    dtPolyRef polygon = Nearest(from, {1, 1, 1}, areas, start), passed[16];
    int count = 0;
    if (!polygon) return false;
    query->moveAlongSurface(polygon, &start.x, &to.x, &filter, &end.x, passed, &count, 16);
    if (count) query->getPolyHeight(passed[count - 1], &end.x, &end.y);
    return true;
}

void NavTiles::Mark(const NavBox& box) {
    Vector3 reach = Vector3::one * std::hypot(box.half.x, box.half.z);
    for (NavTiles* tiles : {now.get(), next.get()})
        if (tiles)
            tiles->ForTiles(box.middle - reach, box.middle + reach,
                            [&](int tile) { tiles->stale.insert(tile); });
}

void NavTiles::Heal(int most) {
    for (; most > 0 && !stale.empty(); most--) {
        Put(*stale.begin(), Make(*stale.begin()));
        stale.erase(stale.begin());
        version = ++versions;
    }
}

void NavTiles::FollowObstacles() {
    for (auto& hole : holes) {
        NavBox box = BoxOf(hole.obstacle->transform(), hole.obstacle->center, hole.obstacle->size);
        bool rests = box == std::exchange(hole.last, box);
        if (!rests || box == hole.cut) continue;
        Mark(std::exchange(hole.cut, box));
        Mark(box);
    }
}

void NavTiles::Add(const NavObstacle& obstacle) {
    NavBox box = BoxOf(obstacle.transform(), obstacle.center, obstacle.size);
    holes.push_back({&obstacle, box, box});
    Mark(box);
}

void NavTiles::Remove(const NavObstacle& obstacle) {
    auto hole =
        std::find_if(holes.begin(), holes.end(), [&](auto& one) { return one.obstacle == &obstacle; });
    if (hole == holes.end()) return;
    NavBox box = hole->cut;
    holes.erase(hole);
    Mark(box);
}

}  // namespace Engine
