#pragma once

// Private to this room: the mesh in Recast's and Detour's terms. Axes are used as they are; neither cares for hands.

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include <memory>
#include <set>

#include "engine/navigation/NavObstacle.h"
#include "engine/navigation/Navigation.h"

namespace Engine {

class NavTiles {
public:
    NavTiles(const NavMesh& settings, std::vector<Vector3> triangles);
    ~NavTiles();

    void Mark(const NavObstacle::Box& box);  // its tiles are made anew in the next frames
    void Heal(int mostTiles);
    bool isWhole() const { return stale.empty(); }

    dtNavMesh* mesh = nullptr;
    dtNavMeshQuery* query = nullptr;
    dtQueryFilter filter;
    unsigned version = 0;  // grows whenever tiles were made

    static std::unique_ptr<NavTiles> now;

private:
    void BuildTile(int x, int z);
    std::vector<Vector3> triangles;
    Vector3 low, high;
    float radius, height, climb, slope, cell, cellHeight = 0.1f;
    static constexpr int tileCells = 96;
    int across = 0, deep = 0;
    std::vector<std::vector<int>> inTile;  // triangles that reach into each tile
    std::set<std::pair<int, int>> stale;
};

}  // namespace Engine
