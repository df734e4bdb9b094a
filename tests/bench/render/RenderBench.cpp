// Drawing, in the window's size. The three looks are the pictures that the renderer is made for.

#include <benchmark/benchmark.h>

#include "Checkout.h"
#include "engine/asset/Assets.h"
#include "engine/asset/Scenes.h"
#include "engine/loop/Stage.h"
#include "engine/object/Log.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/render/shape/MeshBuilder.h"

using namespace Engine;

// The static is filled in by the first call alone, so the content root is added and the window
// opened once per process. Later calls return the stored answer, also when there was no window.
static bool Open() {
    static bool open = [] {
        Log::Quiet(true);
        Assets::AddRoot(InCheckout("content/bundles"));
        Stage::Open({});
        return Stage::hasWindow();
    }();
    return open;
}

// Expects the scene to be built already. Five frames pass untimed, then the loop times the
// renderer alone, and the world is cleared so that the next run does not draw this one's objects.
static void Draw(benchmark::State& state) {
    for (int i = 0; i < 5; i++) Stage::Frame(0.016f);
    for (auto _ : state) Renderer::Draw();
    state.counters["batches"] = Renderer::batches();
    World::Clear();
}

static void Look(benchmark::State& state, const char* scene) {
    // Returns before anything is loaded, so a skipped run leaves nothing to clear.
    if (!Open()) return state.SkipWithError("there is no display");
    Renderer::quality(int(state.range(0)));
    Scenes::Load(scene, false, nullptr);
    Draw(state);
}
// Runs once for each quality 0, 1 and 2, which the function reads as range(0). CPU time is taken
// for the whole process, so work on other threads counts too.
BENCHMARK_CAPTURE(Look, Lane, "LookLane")
    ->ArgName("quality")
    ->DenseRange(0, 2)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();
BENCHMARK_CAPTURE(Look, Court, "LookCourt")
    ->ArgName("quality")
    ->DenseRange(0, 2)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();
BENCHMARK_CAPTURE(Look, Bailiff, "LookBailiff")
    ->ArgName("quality")
    ->DenseRange(0, 2)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

// The first level's lane, where it begins.
static void Level(benchmark::State& state) {
    if (!Open()) return state.SkipWithError("there is no display");
    Renderer::quality(int(state.range(0)));
    Scenes::Load("Scenes_01_Night", false, nullptr);
    Scenes::Load("Scenes_02_Night", true, nullptr);
    Stage::Frame(0.016f);
    auto& eyes = SceneObject::Create("Eyes");
    eyes.transform().position({0.2f, 1.65f, -18.6f});
    eyes.AddComponent<Camera>().fieldOfView = 60;
    Draw(state);
}
BENCHMARK(Level)
    ->ArgName("quality")
    ->DenseRange(0, 2)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

// Things that cannot be merged, each a batch of its own; the second number of them moves in every frame.
static void Batches(benchmark::State& state) {
    if (!Open()) return state.SkipWithError("there is no display");
    Renderer::quality(1);
    SceneObject::Create("Eyes").AddComponent<Camera>();
    auto mesh = New<Mesh>();
    MeshBuilder builder(*mesh);
    builder.Use("", {});
    builder.Box({}, {0.4f, 0.4f, 0.4f});
    std::vector<Transform*> moving;
    for (int i = 0; i < state.range(0); i++) {
        auto& object = SceneObject::Create("Box", nullptr, false);
        // Spreads 500 boxes over 25 columns and 20 rows around the middle: x runs from -8.4 to 24
        // * 0.7 - 8.4 = 8.4, and y from -5.7 to 19 * 0.6 - 5.7 = 5.7.
        object.transform().position({float(i % 25) * 0.7f - 8.4f, float(i / 25) * 0.6f - 5.7f, 14});
        object.AddComponent<MeshRenderer>().mesh = mesh;
        // Switched on only after it has its place and its mesh.
        object.SetActive(true);
        if (i < state.range(1)) moving.push_back(&object.transform());
    }
    // Drawn untimed first, so that the work of the first draws stays out of the measurement.
    for (int i = 0; i < 3; i++) Renderer::Draw();
    for (auto _ : state) {
        // Turning the boxes is inside the timed loop, so its cost is part of the result.
        for (auto* one : moving) one->Rotate({0, 1, 0});
        Renderer::Draw();
    }
    state.counters["batches"] = Renderer::batches();
    World::Clear();
}
BENCHMARK(Batches)
    ->Args({500, 0})
    ->Args({500, 500})
    ->Args({1, 0})
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();
