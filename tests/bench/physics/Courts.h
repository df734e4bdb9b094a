/*
 * Builds the shared level for the physics and navigation benchmarks and takes it down again. Time,
 * world, navigation and physics are global, so TearDown resets each of them before the next
 * benchmark.
 */
#pragma once

#include <benchmark/benchmark.h>

#include "engine/math/Random.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"

// A level of 100 by 100 metres with 300 walls in it.
struct Courts : benchmark::Fixture {
    void SetUp(benchmark::State&) override {
        // Seeding for each benchmark gives them all the same walls, and the same places drawn
        // after them.
        Engine::Random::Seed(7);
        Box({0, -0.5f, 0}, {100, 1, 100}, 0);
        for (int i = 0; i < 300; i++)
            Box(Somewhere() + Engine::Vector3{0, 1.5f, 0}, {5, 3, 0.4f}, i % 2 ? 0.0f : 90.0f);
    }
    void TearDown(benchmark::State&) override {
        Engine::World::Clear();
        Engine::Navigation::Clear();
        Engine::Physics::Clear();
        Engine::Time::Reset();
    }
    static Engine::Vector3 Somewhere() {
        return {Engine::Random::Range(-48.0f, 48.0f), 0, Engine::Random::Range(-48.0f, 48.0f)};
    }
    static void Box(Engine::Vector3 at, Engine::Vector3 size, float yaw) {
        // Inactive until placed and sized, so the collider becomes active in its final shape.
        auto& object = Engine::SceneObject::Create("box", nullptr, false);
        object.transform().localPosition(at);
        object.transform().localEulerAngles({0, yaw, 0});
        object.AddComponent<Engine::BoxCollider>().size = size;
        object.SetActive(true);
    }
};
