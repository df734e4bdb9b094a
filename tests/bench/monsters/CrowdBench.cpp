/*
 * Measures what a crowd of 25 monsters costs in the lane, once with drawing and once without. Both
 * benchmarks enter the scene, call the crowd, and then let Frames step the stage and collect
 * times. The drawn one compares medians with the same lane while it was empty; the headless one
 * reports the time that 95 frames of 100 stay under. Each opens and closes its own stage.
 */
#include <benchmark/benchmark.h>
#include <time.h>

#include <algorithm>
#include <filesystem>

#include "Checkout.h"
#include "engine/asset/Assets.h"
#include "engine/asset/Scenes.h"
#include "engine/loop/Stage.h"
#include "engine/loop/State.h"
#include "engine/render/Renderer.h"
#include "framework/core/CoreClasses.h"
#include "framework/data/DataClasses.h"
#include "framework/kit/KitClasses.h"
#include "framework/ui/UIClasses.h"
#include "game/data/GameDataClasses.h"
#include "game/flow/FlowClasses.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/MonstersClasses.h"
#include "game/player/Player.h"
#include "game/player/PlayerClasses.h"
#include "game/progression/ProgressionClasses.h"
#include "game/props/PropsClasses.h"
#include "game/samples/PlayerSample.h"
#include "game/screens/ScreensClasses.h"

using namespace Engine;

// Of the processor and not of the clock, so that a busy machine does not count.
static double Milliseconds(clockid_t clock) {
    timespec now;
    clock_gettime(clock, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

// Keeps one time in milliseconds for each call of Next. Share sorts them in place, so their order
// in time is gone afterwards.
struct Frames {
    std::vector<double> times;
    clockid_t clock;

    double Next() {
        // The player is healed before the clock starts, so that he outlives the crowd and the
        // healing is not counted.
        Player::player->FillUp();
        double begin = Milliseconds(clock);
        Stage::Frame(1 / 30.0f);
        times.push_back(Milliseconds(clock) - begin);
        return times.back();
    }
    double Share(double part) {  // what so many of them take at most
        std::sort(times.begin(), times.end());
        // Needs at least one frame, since size() - 1 would wrap around on an empty list. For 900
        // frames and 0.95 it is 899 * 0.95 = 854.05, hence index 854.
        return times[size_t(double(times.size() - 1) * part)];
    }
};

static void EnterLane(bool headless) {
    static bool hasRoots = false;
    // The lane is entered several times in one process, but the asset roots are added only on the
    // first entry.
    if (!std::exchange(hasRoots, true)) {
        Assets::AddRoot(InBuild("bundles"));
        Assets::AddRoot(InCheckout("content/bundles"));
    }
    Options options;
    options.headless = headless;
    options.mute = true;
    options.seed = 7;
    options.data = std::filesystem::temp_directory_path() / "lamplit-bench-monsters";
    Stage::Open(options);
    for (auto add :
         {Module::AddCoreClasses, Module::AddDataClasses, Module::AddKitClasses, Module::AddUIClasses,
          AddGameDataClasses, AddFlowClasses, AddProgressionClasses, AddPlayerClasses, AddPropsClasses,
          AddMonstersClasses, AddScreenClasses, Samples::AddPlayerSample})
        add();
    Scenes::Load("LaneSample", false, nullptr);
    // Waits until the player is there and alive, but for 600 frames at most, which are 20 seconds
    // of game time. Two more seconds let the scene settle.
    for (int i = 0; i < 600 && !(Player::player && Player::player->hp > 0); i++) Stage::Frame(1 / 30.0f);
    for (int i = 0; i < 60; i++) Stage::Frame(1 / 30.0f);
}

// In five rows before the player, who stands with his back to the gate.
static void CallCrowd() {
    static const char* kinds[] = {"ManBody",    "WomanBody",   "QingBody", "FlyHead",
                                  "WalkTeapot", "WaterMonkey", "ManBody2"};
    // Five stand side by side, and i / 5 is a whole number that picks the row. For i = 7 the kind
    // is ManBody, x is 2 - 1.8 = 0.2 and z is 1.7 - 14 = -12.3.
    for (int i = 0; i < 25; i++)
        State::Do("Monster", std::string(kinds[size_t(i) % std::size(kinds)]) + " " +
                                 std::to_string(i % 5 - 1.8f) + " " + std::to_string(i / 5 * 1.7f - 14) +
                                 " Chase");
    // Three seconds for the crowd to come near and begin, with the player healed so that he lasts.
    for (int i = 0; i < 90; i++) {
        Player::player->FillUp();
        Stage::Frame(1 / 30.0f);
    }
}

static int Fighting() {
    return int(
        std::count_if(MonsterCreator::creatList.begin(), MonsterCreator::creatList.end(), [](auto& creator) {
            // A creator may have no monster at the moment, so that is checked first.
            return creator->monster && creator->monster->fightState() == FightState::Fight;
        }));
}

// The same view without and with 25 that fight in it; half as much again is what they may cost.
static void CrowdInTheLane(benchmark::State& state) {
    EnterLane(false);
    if (!Stage::hasWindow()) return Stage::Close(), state.SkipWithError("there is no display");
    Renderer::quality(int(state.range(0)));
    // The clock of the whole process also counts what other threads do for the drawing. The copy
    // is taken while the list is still empty, so both start alike.
    Frames empty{{}, CLOCK_PROCESS_CPUTIME_ID}, full = empty;
    // The empty lane has to be measured before CallCrowd, as the crowd is not removed again.
    for (int i = 0; i < 60; i++) empty.Next();
    state.counters["batches_empty"] = Renderer::batches();
    CallCrowd();
    for (auto _ : state) state.SetIterationTime(full.Next() / 1e3);
    state.counters["batches"] = Renderer::batches();
    state.counters["fighting"] = Fighting();
    state.counters["empty_ms"] = empty.Share(0.5);
    // Medians, so that single slow frames do not matter: 12 ms against 8 ms gives 1.5.
    state.counters["times_empty"] = full.Share(0.5) / empty.Share(0.5);
    Stage::Close();
}
BENCHMARK(CrowdInTheLane)
    ->ArgName("quality")
    ->Arg(0)
    ->Arg(2)
    ->UseManualTime()
    ->Iterations(150)
    ->Unit(benchmark::kMillisecond);

// All but the drawing: 9 ms are what 95 frames of 100 may take.
static void CrowdThinks(benchmark::State& state) {
    EnterLane(true);
    CallCrowd();
    Frames frames{{}, CLOCK_THREAD_CPUTIME_ID};
    for (auto _ : state) state.SetIterationTime(frames.Next() / 1e3);
    state.counters["fighting"] = Fighting();
    state.counters["ms_95_of_100"] = frames.Share(0.95);
    Stage::Close();
}
BENCHMARK(CrowdThinks)->UseManualTime()->Iterations(900)->Unit(benchmark::kMillisecond);
