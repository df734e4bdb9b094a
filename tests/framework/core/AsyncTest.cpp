/*
 * Checks when coroutine methods that wait through Async go on, how they are stopped and what a
 * failure costs. An Actor method runs up to its first co_await when called; later parts run in a
 * pass of a frame, so each test starts some methods, runs Frames and reads the notes with Told.
 */
#include "CoreTest.h"

namespace {

struct Actor : Object {
    ~Actor() override { Note("freed"); }

    Method Wait(std::string name, AsyncTask task) {
        co_await task;
        Note(name);
    }
    Method Chain() {
        co_await Async::WaitforSeconds(0, this);
        Note("a");
        co_await Async::WaitforSeconds(0, this);  // still in the same pass
        Note("b");
        co_await Async::WaitForEndOfFrame(this);
        Note("c");
    }
    Method Fail(bool late) {
        if (late) co_await Async::WaitforSeconds(0);
        throw std::runtime_error(late ? "late" : "early");
    }
    Method Stop(Identity key) {
        co_await Async::WaitforSeconds(0);
        Note("stops");
        Async::StopAsync(key);
    }
    // Its condition holds at once each time, so the loop would go round in a single pass without
    // end if nothing limited it.
    Method ForEver() {
        for (;;) co_await Async::WaitUntil([] { return true; }, this);
    }
};

}  // namespace

TEST_F(CoreTest, WaitsGoOnInTheirOrderAndWithinThePassThatMadeThem) {
    auto actor = New<Actor>();
    actor->Chain();
    actor->Wait("second", Async::WaitUntil([] { return true; }));
    EXPECT_EQ(Told(), "");
    Frames(1);
    // Chain's second wait is queued behind the one of "second", yet it is still reached in this
    // pass.
    EXPECT_EQ(Told(), "a second b");
    Frames(1);
    EXPECT_EQ(Told(), "c");
    EXPECT_EQ(Async::waiting(), 0);
}

TEST_F(CoreTest, TheEndOfAFrameTakesTwoLooks) {
    auto actor = New<Actor>();
    // The hook runs before the pass over the waits and updateLevel after it, so "before" has its
    // first look in frame 1 and "after" in frame 2; each goes on one frame later.
    entry->OnGameUpdate.Add([&] {
        if (Time::frame() == 1) actor->Wait("before", Async::WaitForEndOfFrame());
    });
    Above::updateLevel = [&] {
        if (Time::frame() == 1) actor->Wait("after", Async::WaitForEndOfFrame());
    };
    std::string seen;
    for (int frame = 1; frame <= 3; frame++) {
        Frames(1);
        seen += "[" + Told() + "]";
    }
    EXPECT_EQ(seen, "[][before][after]");
    Above::updateLevel = [] {};
}

TEST_F(CoreTest, PausingHoldsGameTimeOnly) {
    auto actor = New<Actor>();
    TimeHelper::Pause();
    actor->Wait("game", Async::WaitforSeconds(0.25f));
    actor->Wait("real", Async::WaitforSecondsRealTime(0.25f));
    actor->Wait("zero", Async::WaitforSeconds(0));
    Frames(5);
    EXPECT_EQ(Told(), "zero real");
    TimeHelper::Continue();
    // Game time starts from nothing here: two frames give 0.2 s, below 0.25, and the third gives
    // 0.3.
    Frames(2);
    EXPECT_EQ(Told(), "");
    Frames(1);
    EXPECT_EQ(Told(), "game");
}

TEST_F(CoreTest, AStoppedMethodIsFreedAndNeverGoesOn) {
    auto actor = New<Actor>(), other = New<Actor>();
    bool open = false;
    actor->Stop(actor);  // during the pass, before the next two are looked at
    actor->Wait("first", Async::WaitUntil([&] { return open; }, actor));
    actor->Wait("second", Async::WaitforSeconds(0, actor));
    other->Wait("other", Async::WaitforSeconds(0, other));
    Async::StopAsync("nobody");
    // The waiting methods still hold the actor, so it is freed when they are gone, which the later
    // "freed" shows.
    actor = nullptr;
    Frames(1);
    EXPECT_EQ(Told(), "stops other freed");
    open = true;
    Frames(2);
    EXPECT_EQ(Told(), "");
    EXPECT_EQ(Async::waiting(), 0);
}

TEST_F(CoreTest, FailuresEndOnlyTheirOwnWait) {
    auto actor = New<Actor>();
    actor->Fail(false);
    actor->Fail(true);
    actor->Wait("never", Async::WaitUntil([]() -> bool { throw std::runtime_error("predicate"); }));
    actor->ForEver();  // would never let the frame end
    actor->Wait("fine", Async::WaitforSeconds(0));
    Frames(2);
    EXPECT_EQ(Told(), "fine");
    EXPECT_EQ(Async::waiting(), 1);
    ASSERT_EQ(faults.size(), 4u);
    EXPECT_EQ(faults[0], "Actor::Fail: early");
    EXPECT_EQ(faults[1], "Actor::Fail: late");
    // A failing predicate is named by the place that made the wait, not by the method that awaited
    // it.
    EXPECT_EQ(faults[2], "wait in CoreTest_FailuresEndOnlyTheirOwnWait_Test::TestBody: predicate");
}
