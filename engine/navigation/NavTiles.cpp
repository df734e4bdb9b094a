#include "engine/navigation/NavTiles.h"

#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourCommon.h>
#include <recastnavigation/Recast.h>

#include <cmath>

#include "engine/math/Scalar.h"
#include "engine/object/Log.h"

namespace Engine {

std::unique_ptr<NavTiles> NavTiles::now;

NavTiles::NavTiles(const NavMesh& s, std::vector<Vector3> corners)
    : triangles(std::move(corners)), radius(s.radius), height(s.height), climb(s.climb), slope(s.slope), cell(std::max(s.cell, 0.05f)) {
    low = Vector3::one * 1e9f, high = -low;
    for (auto& p : triangles) {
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
    query->init(mesh, 2048);

    inTile.resize(size_t(across * deep));
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        float x0 = 1e9f, x1 = -1e9f, z0 = 1e9f, z1 = -1e9f;
        for (size_t k = i; k < i + 3; k++) x0 = std::min(x0, triangles[k].x), x1 = std::max(x1, triangles[k].x), z0 = std::min(z0, triangles[k].z), z1 = std::max(z1, triangles[k].z);
        float margin = radius + cell * 4;
        for (int z = std::max(0, int((z0 - margin - low.z) / side)); z <= std::min(deep - 1, int((z1 + margin - low.z) / side)); z++)
            for (int x = std::max(0, int((x0 - margin - low.x) / side)); x <= std::min(across - 1, int((x1 + margin - low.x) / side)); x++)
                inTile[size_t(z * across + x)].push_back(int(i));
    }
    for (int z = 0; z < deep; z++)
        for (int x = 0; x < across; x++) stale.insert({x, z});
    Heal(across * deep);
}

NavTiles::~NavTiles() {
    dtFreeNavMeshQuery(query);
    dtFreeNavMesh(mesh);
}

void NavTiles::Mark(const NavObstacle::Box& box) {
    float side = float(tileCells) * cell, reach = std::hypot(box.half.x, box.half.z) + radius + cell * 2;
    for (int z = int((box.middle.z - reach - low.z) / side); z <= int((box.middle.z + reach - low.z) / side); z++)
        for (int x = int((box.middle.x - reach - low.x) / side); x <= int((box.middle.x + reach - low.x) / side); x++)
            if (x >= 0 && z >= 0 && x < across && z < deep) stale.insert({x, z});
}

void NavTiles::Heal(int most) {
    for (; most > 0 && !stale.empty(); most--) {
        auto [x, z] = *stale.begin();
        stale.erase(stale.begin());
        BuildTile(x, z);
        version++;
    }
}

void NavTiles::BuildTile(int x, int z) {
    auto free = [](auto release) { return [release](auto* p) { if (p) release(p); }; };
    rcContext context(false);
    int border = int(std::ceil(radius / cell)) + 3, size = tileCells + border * 2;
    float side = float(tileCells) * cell, pad = float(border) * cell;
    float from[3] = {low.x + float(x) * side - pad, low.y - 0.5f, low.z + float(z) * side - pad};
    float to[3] = {from[0] + float(size) * cell, high.y + 0.5f, from[2] + float(size) * cell};
    mesh->removeTile(mesh->getTileRefAt(x, z, 0), nullptr, nullptr);

    std::unique_ptr<rcHeightfield, std::function<void(rcHeightfield*)>> field(rcAllocHeightfield(), free(rcFreeHeightField));
    rcCreateHeightfield(&context, *field, size, size, from, to, cell, cellHeight);
    float steepest = std::cos(slope * toRadians);
    int climbCells = int(climb / cellHeight), heightCells = int(std::ceil(height / cellHeight));
    for (int i : inTile[size_t(z * across + x)]) {
        const Vector3 &a = triangles[size_t(i)], &b = triangles[size_t(i) + 1], &c = triangles[size_t(i) + 2];
        Vector3 normal = Vector3::Cross(b - a, c - a).Normalized();
        // Scenery is solid: the side a triangle shows does not matter, only how steep it is.
        rcRasterizeTriangle(&context, &a.x, &b.x, &c.x, std::abs(normal.y) >= steepest ? RC_WALKABLE_AREA : RC_NULL_AREA, *field, climbCells);
    }
    rcFilterLowHangingWalkableObstacles(&context, climbCells, *field);
    rcFilterLedgeSpans(&context, heightCells, climbCells, *field);
    rcFilterWalkableLowHeightSpans(&context, heightCells, *field);

    std::unique_ptr<rcCompactHeightfield, std::function<void(rcCompactHeightfield*)>> compact(rcAllocCompactHeightfield(), free(rcFreeCompactHeightfield));
    rcBuildCompactHeightfield(&context, heightCells, climbCells, *field, *compact);
    for (NavObstacle* obstacle : NavObstacle::all()) {
        auto& box = obstacle->placed;
        float s = std::sin(box.heading * toRadians), c = std::cos(box.heading * toRadians), corners[12];
        for (int k = 0; k < 4; k++) {
            float px = k == 0 || k == 3 ? -box.half.x : box.half.x, pz = k < 2 ? -box.half.z : box.half.z;
            corners[k * 3] = box.middle.x + px * c + pz * s;
            corners[k * 3 + 1] = 0;
            corners[k * 3 + 2] = box.middle.z - px * s + pz * c;
        }
        rcMarkConvexPolyArea(&context, corners, 4, box.middle.y - box.half.y, box.middle.y + box.half.y, RC_NULL_AREA, *compact);
    }
    rcErodeWalkableArea(&context, int(std::ceil(radius / cell)), *compact);
    rcBuildDistanceField(&context, *compact);
    rcBuildRegions(&context, *compact, border, 8, 20);

    std::unique_ptr<rcContourSet, std::function<void(rcContourSet*)>> contours(rcAllocContourSet(), free(rcFreeContourSet));
    rcBuildContours(&context, *compact, 1.2f, 40, *contours);
    if (!contours->nconts) return;
    std::unique_ptr<rcPolyMesh, std::function<void(rcPolyMesh*)>> polygons(rcAllocPolyMesh(), free(rcFreePolyMesh));
    std::unique_ptr<rcPolyMeshDetail, std::function<void(rcPolyMeshDetail*)>> detail(rcAllocPolyMeshDetail(), free(rcFreePolyMeshDetail));
    if (!rcBuildPolyMesh(&context, *contours, 6, *polygons) || !polygons->npolys || !rcBuildPolyMeshDetail(&context, *polygons, *compact, cell * 6, 0.1f, *detail)) return;
    for (int i = 0; i < polygons->npolys; i++) polygons->flags[i] = 1;

    dtNavMeshCreateParams params{};
    params.verts = polygons->verts, params.vertCount = polygons->nverts;
    params.polys = polygons->polys, params.polyAreas = polygons->areas, params.polyFlags = polygons->flags, params.polyCount = polygons->npolys, params.nvp = polygons->nvp;
    params.detailMeshes = detail->meshes, params.detailVerts = detail->verts, params.detailVertsCount = detail->nverts;
    params.detailTris = detail->tris, params.detailTriCount = detail->ntris;
    params.walkableHeight = height, params.walkableRadius = radius, params.walkableClimb = climb;
    params.tileX = x, params.tileY = z;
    rcVcopy(params.bmin, polygons->bmin);
    rcVcopy(params.bmax, polygons->bmax);
    params.cs = cell, params.ch = cellHeight, params.buildBvTree = true;
    unsigned char* data = nullptr;
    int bytes = 0;
    if (dtCreateNavMeshData(&params, &data, &bytes) && dtStatusFailed(mesh->addTile(data, bytes, DT_TILE_FREE_DATA, 0, nullptr))) dtFree(data);
}

}  // namespace Engine
