/*
 * Counts heap allocations by replacing the global operator new, and expects a hundred frames of
 * ticking components, event listeners, waiting coroutines and clocks to add none. Setting
 * everything up may allocate; the counter is set to zero only afterwards.
 */
#include <cstdlib>

#include "CoreTest.h"

#pragma GCC diagnostic ignored "-Wmismatched-new-delete"  // both are ours

static long allocations = 0;

void* operator new(size_t size) {
    allocations++;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void* operator new(size_t size, const std::nothrow_t&) noexcept {
    allocations++;
    return std::malloc(size);
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

namespace {

struct Worker : Component {
    int frames = 0;
    void OnFrame() override {
        frames++;
        EventCenter::Dispatch(Events::OnGetWeapon, frames);
    }
    void On(int) {}
    Method Wait() { co_await Async::WaitforSeconds(1000, this); }
    Method WaitUntil() {
        co_await Async::WaitUntil([this] { return frames < 0; }, this);
    }
};

}  // namespace

TEST_F(CoreTest, WhatMerelyGoesOnAllocatesNothing) {
    auto& worker = SceneObject::Create("worker").AddComponent<Worker>();
    for (int i = 0; i < 3; i++) EventCenter::Register(Events::OnGetWeapon, [i](int) {});
    EventCenter::Register(Events::OnGetWeapon, {&worker, &Worker::On});
    for (int i = 0; i < 20; i++) {
        worker.Wait();
        worker.WaitUntil();
        auto clock = New<Clock>();
        clock->onUpdate.Add([](float) {});
        clock->onSecond.Add([](int) {});
        clock->StartTick();
    }
    entry->OnGameUpdate.Add([] {});
    Frames(3);
    // The three frames before this are a warm-up, so what grows once and is kept does not count.
    allocations = 0;
    for (int i = 0; i < 100; i++) {
        Time::Advance(0.1f);
        World::RunFrameSteps();
    }
    EXPECT_EQ(allocations, 0);
    EXPECT_EQ(worker.frames, 103);
    // Twenty rounds left two waits each. None is over: 100 steps of 0.1 make 10 of the 1000
    // seconds, and frames stays above zero.
    EXPECT_EQ(Async::waiting(), 40);
}
