/*
 * Runs a headless stage with guards, walls and a circling player, and takes the processor time of
 * each frame. The same figures feed the library's manual timing and the sorted list behind the
 * limit. Counters of what the guards saw, struck and moved prove that the frames held real work,
 * since idle agents would pass the limit easily. The stage is closed at the end even when a check
 * has failed.
 */
#include <benchmark/benchmark.h>
#include <time.h>

#include <algorithm>

#include "Checkout.h"
#include "Guard.h"
#include "engine/asset/Assets.h"
#include "engine/asset/Template.h"
#include "engine/loop/Stage.h"
#include "engine/math/Random.h"
#include "engine/physics/Collider.h"
#include "framework/core/CoreClasses.h"
#include "framework/kit/KitClasses.h"

// Of this thread alone, so that a busy machine does not count.
static double Milliseconds() {
    // Work that a frame hands to other threads is not in it either. 2 s and 500,000 ns come out as
    // 2000.5.
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

// Whole frames without a window: 25 guards in a level of 300 walls, and a player who walks among them. What
// counts is how long 95 frames of 100 take at most; 4 ms are allowed.
static void TwentyFiveAgents(benchmark::State& state) {
    Options options;
    options.headless = true;
    options.seed = 7;
    options.data = std::filesystem::temp_directory_path() / "lamplit-bench-kit";
    Stage::Open(options);
    AddCoreClasses();
    AddKitClasses();
    Assets::AddRoot(InCheckout("content/bundles"));

    auto somewhere = [] { return Vector3{Random::Range(-48.0f, 48.0f), 0, Random::Range(-48.0f, 48.0f)}; };
    for (int i = 0; i < 300; i++) {
        // The wall is created inactive and switched on last, so its collider has its place and
        // size by the time it becomes active.
        auto& wall = SceneObject::Create("wall", nullptr, false);
        wall.transform().position(somewhere() + Vector3{0, 1.5f, 0});
        // Odd walls keep their length along x and even ones are turned to run along z, 150 of
        // each. Raised by 1.5, a wall 3 high stands on the ground.
        wall.transform().eulerAngles({0, i % 2 ? 0.0f : 90.0f, 0});
        wall.AddComponent<BoxCollider>().size = {5, 3, 0.4f};
        wall.SetActive(true);
    }
    auto& player = SceneObject::Create("player");
    std::vector<Ref<ISensorTarget>> points;
    // The points are children of the player and move along when only the player is placed. All
    // guards share these three as targets.
    for (float height : {0.7f, 1.15f, 1.6f}) {
        auto& point = SceneObject::Create("point", &player).AddComponent<PlayerPoint>();
        point.transform().localPosition({0, height, 0});
        points.push_back(Ref<ISensorTarget>(point));
    }
    auto puppet = Assets::Get<Template>("Kit/Villager.prefab");
    std::vector<Guard*> guards;
    for (int i = 0; i < 25; i++) {
        auto& object = puppet->Instantiate();
        object.transform().position({Random::Range(-15.0f, 15.0f), 0, Random::Range(-15.0f, 15.0f)});
        object.transform().eulerAngles({0, Random::Range(0.0f, 360.0f), 0});
        auto& animator = object.AddComponent<Animator>();
        animator.controller = Assets::Get<AnimatorController>("Animators/Puppet.animator");
        animator.alwaysAnimate = true;
        guards.push_back(&object.AddComponent<Guard>());
        guards.back()->targets = points;
    }
    // One second passes unmeasured. It also gives each guard its OnStart, which creates the eye
    // that the loop below reads.
    for (int i = 0; i < 60; i++) Stage::Frame(1 / 60.0f);

    std::vector<double> frames;
    size_t seen = 0, moved = 0;
    Transform& arm = *guards[0]->transform().Find("Body/ArmLeft");
    float walked = 0;
    for (auto _ : state) {
        // 0.05 m in a frame is 3 m/s at 60 frames a second. On a circle of 12 m radius one round
        // takes about 1,508 frames, so 2,000 frames go round once and a third.
        walked += 0.05f;
        player.transform().position({12 * std::sin(walked / 12), 0, 12 * std::cos(walked / 12)});
        Quaternion before = arm.rotation();
        double begin = Milliseconds();
        Stage::Frame(1 / 60.0f);
        frames.push_back(Milliseconds() - begin);
        state.SetIterationTime(frames.back() / 1e3);
        moved += !(arm.rotation() == before);
        for (auto* guard : guards) seen += guard->eye->onViewTarget.size();
    }
    std::sort(frames.begin(), frames.end());
    // For 2,000 frames this is index 1900, which leaves 99 slower ones behind it.
    double most = frames[frames.size() * 95 / 100];
    int strikes = 0;
    for (auto* guard : guards) strikes += guard->strikes;
    state.counters["ms_95_of_100"] = most;
    state.counters["seen_per_frame"] = double(seen) / double(frames.size());
    state.counters["strikes"] = strikes;
    state.counters["moved"] = double(moved) / double(frames.size());
    if (most > 4) state.SkipWithError("25 agents take more than 4 ms");
    // 100 strikes are four for each guard, those of the first second included.
    if (!seen || !moved || strikes < 100) state.SkipWithError("the agents do nothing");
    Stage::Close();
}
BENCHMARK(TwentyFiveAgents)->UseManualTime()->Iterations(2000)->Unit(benchmark::kMillisecond);
