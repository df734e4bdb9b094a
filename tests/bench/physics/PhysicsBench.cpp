/*
 * Times three daily tasks of the physics on the level from Courts: sight rays, a step with many
 * bodies at rest, and one walking character. Bodies are placed, and where needed settled, before
 * the loop, so only the recurring work is measured.
 */
#include <benchmark/benchmark.h>

#include "Courts.h"
#include "engine/math/Random.h"
#include "engine/object/World.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/time/Time.h"

using namespace Engine;

// What 25 monsters ask in a frame: each moves a little, then looks at the player along four rays.
BENCHMARK_F(Courts, HundredSightRays)(benchmark::State& state) {
    std::vector<Transform*> monsters;
    for (int i = 0; i < 25; i++) {
        auto& monster = SceneObject::Create("monster");
        monster.AddComponent<CapsuleCollider>().center = {0, 0.85f, 0};
        monster.AddComponent<RigidBody>().kinematic = true;
        monster.transform().position(Somewhere());
        monsters.push_back(&monster.transform());
    }
    int seen = 0;
    for (auto _ : state) {
        for (Transform* monster : monsters) {
            // Moving each monster first makes the rays meet colliders that have changed since the
            // last round.
            monster->position(monster->position() + Vector3{0.01f, 0, 0});
            Vector3 eye = monster->position() + Vector3{0, 1.6f, 0};
            for (int i = 0; i < 4; i++) {
                Vector3 way = Vector3{float(i), 1, 0} - eye;
                RaycastHit hit;
                // No hit means a free view. The ray is only as long as the way to the point, so a
                // wall behind it does not count.
                seen += !Physics::Raycast({eye, way.Normalized()}, way.Length(), hit);
            }
        }
    }
    benchmark::DoNotOptimize(seen);
}

BENCHMARK_F(Courts, StepWithTwoHundredRestingProps)(benchmark::State& state) {
    for (int i = 0; i < 200; i++) {
        auto& prop = SceneObject::Create("prop", nullptr, false);
        prop.transform().position(Somewhere() + Vector3{0, 0.3f, 0});
        prop.AddComponent<BoxCollider>().size = {0.4f, 0.4f, 0.4f};
        prop.AddComponent<RigidBody>();
        prop.SetActive(true);
    }
    // The props begin 0.1 m above the floor; 400 steps are 8 seconds in which they fall and come
    // to rest.
    for (int i = 0; i < 400; i++) Physics::Update(0.02f);
    for (auto _ : state) Physics::Update(0.02f);
}

BENCHMARK_F(Courts, OneWalker)(benchmark::State& state) {
    auto& walker = SceneObject::Create("walker").AddComponent<CharacterController>();
    walker.transform().position({0, 0.05f, 0});
    // SimpleMove takes a speed and no time, so the step must be set beforehand.
    Time::Advance(0.02f);
    int i = 0;
    // The heading turns by one degree in each call. At 0.06 m a step, the walker goes round a
    // circle of about 21.6 m and does not leave the level.
    for (auto _ : state) walker.SimpleMove(Quaternion::Euler({0, float(++i), 0}) * Vector3{0, 0, 3});
}
