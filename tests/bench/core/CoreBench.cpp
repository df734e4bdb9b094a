/*
 * Prices the parts of the framework that run in each frame: event dispatch, coroutine waits and
 * clocks. Each benchmark fills a static service, times only its dispatch or update, and clears it
 * afterwards, so that nothing registered here weighs on the next one.
 */
#include <benchmark/benchmark.h>

#include "engine/object/World.h"
#include "engine/time/Time.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/time/Clock.h"
#include "framework/core/waits/Async.h"

using namespace Engine;
using namespace Module;

namespace {

struct Listener : Object {
    int sum = 0;
    void On(int value) { benchmark::DoNotOptimize(sum += value); }
};

struct Waiter : Object {
    // A billion seconds never pass here, so this wait is only looked at and never resumed.
    Method Wait() { co_await Async::WaitforSeconds(1e9f, this); }
    Method Again() {
        for (;;) co_await Async::WaitForEndOfFrame(this);
    }
};

}  // namespace

// What the event is measured against: raising it may cost three times as much.
static void ThreePlainCalls(benchmark::State& state) {
    Listener listeners[3];
    std::vector<std::function<void(int)>> calls;
    for (auto& listener : listeners) calls.push_back([&listener](int value) { listener.On(value); });
    for (auto _ : state)
        for (auto& call : calls) call(1);
}
BENCHMARK(ThreePlainCalls);

static void EventWithThreeHandlers(benchmark::State& state) {
    Pin<Listener> listeners[3];
    for (auto& listener : listeners) {
        listener = New<Listener>();
        EventCenter::Register(Events::FreezeMonster, {listener.Get(), &Listener::On});
    }
    for (auto _ : state) EventCenter::Dispatch(Events::FreezeMonster, 1);
    EventCenter::Clear();
}
BENCHMARK(EventWithThreeHandlers);

static void TenThousandWaits(benchmark::State& state) {
    auto waiter = New<Waiter>();
    // Argument 0 leaves 10,000 waits that do not come due; argument 1 makes loops that ask for the
    // next end of frame as soon as they are resumed.
    for (int i = 0; i < 10000; i++) state.range(0) ? waiter->Again() : waiter->Wait();
    Time::Advance(0.03f);
    for (auto _ : state) Async::Update();
    Async::Clear();
}
BENCHMARK(TenThousandWaits)->ArgName("resumed")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

static void ThousandClocks(benchmark::State& state) {
    for (int i = 0; i < 1000; i++) New<Clock>()->StartTick();
    // Time moves once, before the loop, so all the updates work with the same step.
    Time::Advance(0.001f);
    for (auto _ : state) Clock::Update();
    Clock::Clear();
}
BENCHMARK(ThousandClocks)->Unit(benchmark::kMicrosecond);
