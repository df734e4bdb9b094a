/*
 * Steps the same staged fight twice, first with the root object of the GameUI view switched off
 * and then with it on, and reports the difference as the price of the screen. Both benchmarks go
 * through Arena::Measure, which keeps one static Arena, so the scene is built once and the second
 * run carries on from what the first left behind.
 */
#include <benchmark/benchmark.h>

#include "../../game/monsters/MonsterTest.h"
#include "engine/ui/Canvases.h"
#include "framework/ui/UIController.h"
#include "framework/ui/UIViewBase.h"
#include "game/screens/battle/MonsterMark.h"

// What the battle screen costs in a frame, over a fight in the arena. "screen_ms" is a frame with it less one
// without.
namespace {

struct Arena : MonsterTest {
    void TestBody() override {}
    // Arena is made directly and not by a test runner, so it calls SetUp and TearDown itself.
    Arena() {
        SetUp();
        Within(5, [] { return UIController::currentUI() && !UIController::isBusy(); });
        Stand({0, 0, 6});
        for (auto place : {"EliteWaterMonkey 0 10", "ManBody 2 10", "WomanBody -2 10"}) Call(place);
    }
    ~Arena() { TearDown(); }

    static SceneObject& Screen() { return UIController::Get("GameUI")->viewBase()->sceneObject(); }
    static void Frame() {
        Stage::Frame(1 / 60.0f);
        benchmark::DoNotOptimize(Canvases::Draw());
    }
    static double FramesWithout(int count) {
        Screen().SetActive(false);
        // One frame goes by unmeasured after each switch, so that what the switching sets off
        // stays out of the average, and out of the frames timed after this returns.
        Frame();
        auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < count; i++) Frame();
        std::chrono::duration<double, std::milli> all = std::chrono::steady_clock::now() - start;
        Screen().SetActive(true);
        Frame();
        return all.count() / count;
    }
    static void Measure(benchmark::State& state, int numbers) {
        static Arena arena;
        double without = FramesWithout(300);
        std::chrono::duration<double, std::milli> all{};
        int frames = 0;
        for (auto _ : state) {
            // With 150 frames the blows fall before frames 0, 30, 60, 90 and 120, which makes 100
            // blows for 20 numbers. They land before the clock starts, so only their display is in
            // screen_ms.
            if (frames % 30 == 0) {  // each number is there for longer
                Me().FillUp();
                for (int i = 0; i < numbers; i++) State::Do("HurtMonster", "1 1 Head Critical");
            }
            auto start = std::chrono::steady_clock::now();
            Frame();
            all += std::chrono::steady_clock::now() - start;
            frames++;
        }
        state.counters["screen_ms"] = all.count() / frames - without;
        state.counters["numbers"] = double(Screen().GetComponentsInChildren<DamageTip>().size());
        state.counters["batches"] = double(Canvases::Draw().size());
        state.counters["monsters"] = double(Ctrl().monsters().size());
    }
};

}  // namespace

static void TheBattleScreen(benchmark::State& state) {
    Arena::Measure(state, 0);
}
static void WithTwentyNumbers(benchmark::State& state) {
    Arena::Measure(state, 20);
}
// Few enough frames that the monster lives through its blows.
BENCHMARK(TheBattleScreen)->Unit(benchmark::kMillisecond)->Iterations(150);
BENCHMARK(WithTwentyNumbers)->Unit(benchmark::kMillisecond)->Iterations(150);
