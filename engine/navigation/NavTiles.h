#pragma once

// Private to this room: the mesh in Recast's and Detour's terms. Axes are used as they are; neither cares for
// hands.

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>

#include <memory>
#include <set>
#include <vector>

#include "engine/navigation/NavMesh.h"
#include "engine/navigation/NavObstacle.h"

namespace Engine {

// Upright, turned by its heading alone.
struct NavBox {
    Vector3 middle, half;
    float heading = 0;
    bool operator==(const NavBox& other) const = default;
};
NavBox BoxOf(const Transform& transform, const Vector3& center, const Vector3& size);

struct NavScenery {
    std::vector<Vector3> corners;      // three a triangle
    std::vector<unsigned char> areas;  // one a triangle
    std::vector<NavBox> solids;        // nobody walks inside these, but on top
};

// The mesh in square tiles. Each keeps its ground as it was found, so that an obstacle only costs the last
// steps anew.
class NavTiles {
public:
    NavTiles(const NavMesh& settings, NavScenery scenery);  // without any tile yet
    ~NavTiles();
    NavTiles(const NavTiles&) = delete;

    bool Grow(size_t mostTiles);  // makes the next tiles, on all cores; false when there are no more
    void Heal(int mostTiles);     // makes marked tiles anew

    // The polygon nearest to a point, and the place on it; 0 when none is within reach.
    dtPolyRef Nearest(const Vector3& point, const Vector3& reach, unsigned areas, Vector3& on) const;
    // A short way on the mesh, along its edges where they stand in the way.
    bool Slide(const Vector3& from, const Vector3& to, unsigned areas, Vector3& end) const;
    static dtQueryFilter Only(unsigned areas);

    dtNavMesh* mesh = nullptr;
    dtNavMeshQuery* query = nullptr;
    unsigned version;  // another one whenever tiles were made

    static std::unique_ptr<NavTiles> now, next;  // which grows beside the game
    static void Add(const NavObstacle& obstacle);
    static void Remove(const NavObstacle& obstacle);
    static void FollowObstacles();  // marks the tiles of those that moved and now rest

private:
    struct Ground {
        rcCompactHeightfield field;
        std::vector<unsigned char> areas;
    };
    void Find(int tile);
    struct Made {
        unsigned char* data = nullptr;
        int bytes = 0;
    };
    Made Make(int tile) const;
    void Put(int tile, const Made& made);
    static void Mark(const NavBox& box);
    void Cover(const NavBox& box, float bottom, float top, rcCompactHeightfield& field) const;
    template <class Visit>
    void ForTiles(Vector3 from, Vector3 to, Visit visit) const;  // that a box with a margin reaches into

    static constexpr int tileCells = 64;
    static constexpr float cellHeight = 0.08f;
    const float radius, height, climb, steepest, cell;
    const int border;
    int across = 0, deep = 0;
    Vector3 low, high;
    NavScenery scenery;                       // until all tiles are made
    std::vector<std::vector<int>> triangles;  // of it, for each tile
    int made = 0;
    std::vector<std::unique_ptr<Ground>> grounds;
    std::set<int> stale;
};

}  // namespace Engine
