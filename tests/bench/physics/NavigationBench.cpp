/*
 * Times the navigation on the level from Courts: building the mesh, walking agents, a door that
 * cuts into the mesh, and a search that cannot succeed. The last three build the mesh once before
 * their loop, because agents and searches depend on it.
 */
#include "Courts.h"
#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavMesh.h"
#include "engine/navigation/NavObstacle.h"

using namespace Engine;

BENCHMARK_DEFINE_F(Courts, MeshOfAHundredMetresSquare)(benchmark::State& state) {
    auto& mesh = SceneObject::Create("mesh").AddComponent<NavMesh>();
    for (auto _ : state) mesh.Build();
}
BENCHMARK_REGISTER_F(Courts, MeshOfAHundredMetresSquare)->Unit(benchmark::kMillisecond);

// Everyone walks, and one in four is sent somewhere else in each frame.
BENCHMARK_F(Courts, TwentyFiveAgents)(benchmark::State& state) {
    SceneObject::Create("mesh").AddComponent<NavMesh>().Build();
    std::vector<NavAgent*> agents;
    for (int i = 0; i < 25; i++) {
        agents.push_back(&SceneObject::Create("agent").AddComponent<NavAgent>());
        while (!agents.back()->Warp(Somewhere())) {
        }
    }
    size_t turn = 0;
    for (auto _ : state) {
        // Six of 25 in turn, so each agent gets a new goal about every fourth frame.
        for (int i = 0; i < 6; i++) agents[turn++ % agents.size()]->SetDestination(Somewhere());
        Navigation::Update(1 / 60.0f);
    }
}

BENCHMARK_F(Courts, DoorClosesAndOpens)(benchmark::State& state) {
    SceneObject::Create("mesh").AddComponent<NavMesh>().Build();
    auto& door = SceneObject::Create("door");
    door.transform().position({3, 1, 3});
    door.AddComponent<NavObstacle>();
    for (auto _ : state) {
        // Rounds alternate between closing and opening, so the result is the mean of both.
        door.SetActive(!door.activeSelf());
        Navigation::Update(1 / 60.0f);
    }
}

BENCHMARK_F(Courts, WayToWhereNobodyGets)(benchmark::State& state) {
    // The level ends at x = 50 and this slab begins at 57, so a gap of 7 m keeps the goal out of
    // reach.
    Box({60, -0.5f, 0}, {6, 1, 6}, 0);
    SceneObject::Create("mesh").AddComponent<NavMesh>().Build();
    NavPath path;
    for (auto _ : state) Navigation::FindPath({0, 0, 0}, {60, 0, 0}, path);
    if (path.status != PathStatus::Partial) state.SkipWithError("it was reached");
}
