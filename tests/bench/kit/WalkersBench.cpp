/*
 * Adds walking to the guards and times whole frames while 25 of them cross a yard full of walls.
 * Walker builds on Guard and gets a new random goal whenever it is not moving. The scene has to
 * grow in order: floor and walls, then the mesh made from them, then the agents that are set down
 * on it. Beside the time limit, the walker with the fewest goals shows whether anyone stood still.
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
#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavMesh.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "framework/core/CoreClasses.h"
#include "framework/kit/KitClasses.h"
#include "framework/kit/NavMoveCtrl.h"

// A guard on his way, from one place to another without a rest.
class Walker : public Guard, public INavMoveObject {
    LAMPLIT_OBJECT(Walker, (Guard))

public:
    int arrivals = 0;

    void OnStart() override {
        // Guard's part must run too, for it makes the eye and the skill that Guard::OnFrame uses.
        Guard::OnStart();
        move = ctrls.Add<NavMoveCtrl>(*this);
    }
    void OnFrame() override {
        Guard::OnFrame();
        // A walker on its way is left alone; otherwise a new goal would replace the old one in
        // each frame.
        if (move->station() == MoveStation::Moving) return;
        // The result of MoveTo is added, so a refused goal counts nothing and another is drawn in
        // the next frame.
        arrivals += move->MoveTo({Random::Range(-15.0f, 15.0f), 0, Random::Range(-15.0f, 15.0f)});
    }

    float rotateToMove() const override { return 60; }
    float stopMoveDistance() const override { return 0.3f; }
    float rotateSpeed() const override { return 240; }
    float moveSpeed() const override { return 3; }
    // Looked up at each call and dereferenced, so the object needs its NavAgent before the walker
    // starts.
    NavAgent& navmesh() const override { return *sceneObject().GetComponent<NavAgent>(); }
    // Points to the next place the agent steers for, not to the end of the way, so the body turns
    // with each bend.
    Vector3 faceDirection() const override { return navmesh().steeringTarget() - transform().position(); }
    Vector3 terrainNormal() const override { return Vector3::up; }
    bool autoBraking() const override { return false; }

private:
    Ref<NavMoveCtrl> move;
};

// The same guards in a crowded yard of 30 metres, where all of them walk and make way for each other.
static void TwentyFiveWalkers(benchmark::State& state) {
    Options options;
    options.headless = true;
    options.seed = 7;
    options.data = std::filesystem::temp_directory_path() / "lamplit-bench-walkers";
    Stage::Open(options);
    AddCoreClasses();
    AddKitClasses();
    Assets::AddRoot(InCheckout("content/bundles"));
    auto box = [](Vector3 at, Vector3 size) {
        auto& object = SceneObject::Create("box", nullptr, false);
        object.transform().position(at);
        object.AddComponent<BoxCollider>().size = size;
        object.SetActive(true);
    };
    // One metre thick with its centre at -0.5, so the top of the floor lies at height 0.
    box({0, -0.5f, 0}, {32, 1, 32});
    for (int i = 0; i < 40; i++)
        box({Random::Range(-14.0f, 14.0f), 1, Random::Range(-14.0f, 14.0f)},
            i % 2 ? Vector3{4, 2, 0.4f} : Vector3{0.4f, 2, 4});
    SceneObject::Create("mesh").AddComponent<NavMesh>().Build();

    auto& point = SceneObject::Create("point").AddComponent<PlayerPoint>();
    point.transform().position({0, 1.6f, 0});
    auto puppet = Assets::Get<Template>("Kit/Villager.prefab");
    std::vector<Walker*> walkers;
    while (walkers.size() < 25) {
        auto& object = puppet->Instantiate();
        object.AddComponent<RigidBody>().kinematic = true;
        auto& agent = object.AddComponent<NavAgent>();
        agent.avoids = true;
        // A random place may lie inside a wall, where Warp fails; new ones are drawn until one
        // holds. This needs the mesh to be built already.
        while (!agent.Warp({Random::Range(-15.0f, 15.0f), 0, Random::Range(-15.0f, 15.0f)})) {
        }
        auto& animator = object.AddComponent<Animator>();
        animator.controller = Assets::Get<AnimatorController>("Animators/Puppet.animator");
        animator.alwaysAnimate = true;
        walkers.push_back(&object.AddComponent<Walker>());
        walkers.back()->targets = {Ref<ISensorTarget>(point)};
    }

    std::vector<double> frames;
    for (auto _ : state) {
        timespec begin, end;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &begin);
        Stage::Frame(1 / 60.0f);
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &end);
        // The nanoseconds may run backwards, and the sum still holds: from 1 s 900,000,000 ns to 2
        // s 100,000,000 ns is 1000 - 800 = 200 ms.
        frames.push_back(double(end.tv_sec - begin.tv_sec) * 1e3 + double(end.tv_nsec - begin.tv_nsec) / 1e6);
        state.SetIterationTime(frames.back() / 1e3);
    }
    std::sort(frames.begin(), frames.end());
    // Index 3800 of 4,000, so 199 frames may be slower. The first frames, in which the walkers
    // start, are among those measured.
    double most = frames[frames.size() * 95 / 100];
    int arrivals = 0, fewest = 1000;
    for (auto* walker : walkers) {
        arrivals += walker->arrivals;
        fewest = std::min(fewest, walker->arrivals);
    }
    state.counters["ms_95_of_100"] = most;
    state.counters["arrivals"] = arrivals;
    state.counters["fewest"] = fewest;
    if (most > 4) state.SkipWithError("25 walkers take more than 4 ms");
    // 4,000 frames are about 67 seconds, time enough for three goals unless a walker is held up.
    if (fewest < 3) state.SkipWithError("somebody got stuck");
    Stage::Close();
}
BENCHMARK(TwentyFiveWalkers)->UseManualTime()->Iterations(4000)->Unit(benchmark::kMillisecond);
