/*
 * Tests what counts or remembers time and what runs calls in turn: clocks, pausing and time scale,
 * the change of day, sequences and voters. Game time moves through Frames, by 0.1 s unless told
 * otherwise, and the callbacks leave notes whose order is compared. The tests that replace Above
 * hooks put plain ones back at the end, since the hooks are shared and the lambdas refer to
 * locals.
 */
#include "CoreTest.h"
#include "framework/core/waits/PredicateCallback.h"
#include "framework/core/waits/RunTimeSequence.h"
#include "framework/core/waits/Voter.h"

TEST_F(CoreTest, AClockReportsAndEndsExactlyAtItsTarget) {
    auto clock = New<Clock>(2.0f);
    clock->onSecond.Add([](int second) { Note("s" + std::to_string(second)); });
    clock->onUpdate.Add([](float) { Note("u"); });
    clock->onComplete.Add([&] { Note("end"); });
    clock->onStop.Add([] { Note("stop"); });
    // Kept after its end, so that Restart can revive it; with autoKill set further down, Restart
    // after Stop does nothing.
    clock->autoKill = false;
    clock->StartTick();
    Frames(5, 0.5f);
    // Frame by frame: u at 0.5, s1 u at 1, u at 1.5, then s2 end at 2. The last frame completes
    // instead of updating, and the fifth finds nothing running.
    EXPECT_EQ(Told(), "u s1 u u s2 end");
    EXPECT_EQ(clock->currentTime(), 2);
    EXPECT_EQ(Clock::running(), 0);
    clock->Restart();
    clock->Restart();
    EXPECT_EQ(Clock::running(), 1);
    Frames(1, 0.5f);
    clock->Pause();
    Frames(1, 0.5f);
    EXPECT_EQ(clock->currentTime(), 0.5f);
    clock->autoKill = true;
    clock->Stop();
    clock->Restart();
    Frames(4, 0.5f);
    EXPECT_EQ(Told(), "u stop");
}

TEST_F(CoreTest, ClocksFollowScaleAndPauseAsTheyAreToldTo) {
    // The last two numbers are the times after a frame of one second, at half scale and then
    // paused. A pause sets the scale to 0, so a clock that ignores pauses but not the scale stands
    // still too; it takes both flags to count 1.
    struct {
        bool ignorePause, ignoreTimescale;
        float slow, paused;
    } cases[] = {{false, false, 0.5f, 0}, {false, true, 1, 0}, {true, false, 0.5f, 0}, {true, true, 1, 1}};
    for (auto& [ignorePause, ignoreTimescale, slow, paused] : cases) {
        auto clock = New<Clock>();
        clock->ignorePause = ignorePause;
        clock->ignoreTimescale = ignoreTimescale;
        clock->StartTick();
        TimeHelper::timeScale(0.5f);
        Frames(1, 1);
        EXPECT_EQ(clock->currentTime(), slow);
        clock->Restart();
        TimeHelper::Pause();
        Frames(1, 1);
        EXPECT_EQ(clock->currentTime(), paused);
        TimeHelper::ResetTimeScale();
        clock->Stop();
    }
}

TEST_F(CoreTest, ClocksThatStopEachOtherSkipNobody) {
    Pin<Clock> clocks[5];
    for (int i = 0; i < 5; i++) {
        clocks[i] = New<Clock>(i == 0 ? 0.1f : 10.0f);
        clocks[i]->ID(i % 2 ? "odd" : "even");
        clocks[i]->onUpdate.Add([i](float) { Note(std::to_string(i)); });
        clocks[i]->StartTick();
    }
    // It stops two that follow each other, and begins anew: which must not hold the frame.
    clocks[0]->onComplete.Add([&] {
        clocks[1]->Stop();
        clocks[2]->Stop();
        clocks[0]->Restart();
    });
    Frames(1);
    // Clock 0 ends in this frame at 0.1 s and stops 1 and 2, and its restart does not tick before
    // the next frame; 3 and 4 are still reached.
    EXPECT_EQ(Told(), "3 4");
    Clock::Kill("odd");
    Clock::Kill("even");
    EXPECT_EQ(Clock::running(), 0);
}

TEST_F(CoreTest, WhatFailsInAFrameFailsOnce) {
    auto clock = New<Clock>(9.0f);
    clock->listener = []() -> bool { throw std::runtime_error("broken"); };
    clock->StartTick();
    PredicateCallback::GetCallback<PredicateCallback>(
        "door", []() -> bool { throw std::runtime_error("broken"); }, nullptr, false);
    Frames(5);
    EXPECT_EQ(faults, (std::vector<std::string>{"clock: broken", "predicate callback: broken"}));
}

TEST_F(CoreTest, PausesAreNotCountedAndBringBackTheScale) {
    std::string sounds;
    Above::pauseSounds = [&] { sounds += "p"; };
    Above::resumeSounds = [&] { sounds += "r"; };
    TimeHelper::timeScale(2);
    EXPECT_FLOAT_EQ(Time::physicsStep(), 0.04f);
    // From 2 to 1 in one second: after 0.5 s it stands at 1.5, so the ease counts unscaled time,
    // as scaled time would have taken it further.
    TimeHelper::SetTimeScale(1, 1).SetEase(Ease::Linear);
    Frames(5);
    EXPECT_NEAR(TimeHelper::timeScale(), 1.5f, 0.01f);
    TimeHelper::Pause();
    TimeHelper::Pause();
    Frames(5);
    EXPECT_EQ(TimeHelper::timeScale(), 0);
    EXPECT_EQ(TimeHelper::unscaledDeltaTime(), 0);
    EXPECT_EQ(TimeHelper::unscaledDeltaTimeIgnorePause(), 0.1f);
    // One Continue undoes both Pauses, and the ease goes on from 1.5, where it stood still
    // meanwhile.
    TimeHelper::Continue();
    EXPECT_NEAR(TimeHelper::timeScale(), 1.5f, 0.01f);
    Frames(5);
    EXPECT_FLOAT_EQ(TimeHelper::timeScale(), 1);
    EXPECT_EQ(sounds, "pr");
    Above::pauseSounds = Above::resumeSounds = [] {};
}

TEST_F(CoreTest, ANewDayIsToldOnceAndRememberedByKey) {
    std::map<std::string, DateTime> preferences;
    Above::getPreferenceDate = [&](auto& key) { return preferences[key]; };
    Above::setPreferenceDate = [&](auto& key, auto& date) { preferences[key] = date; };
    // Years count from 1900 and months from 0, so this is 8 March 2025 in local time, whatever the
    // zone of the machine.
    auto midnight = std::chrono::system_clock::from_time_t([] {
        std::tm day{};
        day.tm_year = 125, day.tm_mon = 2, day.tm_mday = 8;
        return std::mktime(&day);
    }());
    auto clock = midnight - std::chrono::seconds(30);
    Time::SetWallClock([&] { return clock; });
    EXPECT_EQ(TimeHelper::now().ToString(), "3/7/2025 11:59:30 PM");
    EXPECT_EQ(TimeHelper::remainTomorrow(), std::chrono::seconds(30));
    EXPECT_TRUE(TimeHelper::IsNewDay("ads"));
    EXPECT_FALSE(TimeHelper::IsNewDay("ads"));
    Frames(1);
    TimeHelper::onNewDay.Add([] { Note("day"); });
    Frames(2);
    EXPECT_EQ(Told(), "");
    clock += std::chrono::minutes(1);
    Frames(2);
    EXPECT_EQ(Told(), "day");
    EXPECT_TRUE(TimeHelper::IsNewDay("ads"));
    EXPECT_EQ(preferences.count("newDayads"), 1u);

    // What the day brings is there first: whoever is killed meanwhile is asked again.
    auto bring = [&] { Note(preferences["newDaygift"] == DateTime() ? "gift" : "too late"); };
    // The call runs before the date is stored, so it still reads an empty one and notes gift; the
    // second round finds the day stored.
    for (int i = 0; i < 2; i++) TimeHelper::IsNewDay("gift", bring);
    EXPECT_EQ(Told(), "gift");
    Above::getPreferenceDate = [](auto&) { return DateTime(); };
    Above::setPreferenceDate = [](auto&, auto&) {};
    TimeHelper::onNewDay.Clear();
}

TEST_F(CoreTest, ASequenceRunsItsStepsAndIsEmptyAgain) {
    auto steps = New<RunTimeSequence>();
    std::function<void()> later;
    for (int round = 0; round < 2; round++) {
        steps->OnStart([] { Note("start"); });
        steps->OnComplete([&] { Note(steps->isComplete() ? "?" : "end"); });
        steps->OnNextAction([](const Pin<IRunTime>& step) { Note("next" + std::to_string(step->index)); });
        steps->Add(New<RunTimeAction>([&] {
            Note("one");
            steps->NextAction();
        }));
        steps->Add(New<RunTimeAction>([&] {
            Note("two");
            later = [&] { steps->NextAction(); };
        }));
        steps->NextAction();
        // Step one calls NextAction from inside itself, so step two runs nested and is reported
        // first. It leaves its own NextAction in later, and the end waits for that.
        EXPECT_EQ(Told(), "start one two next2 next1");
        later();
        EXPECT_EQ(Told(), "end");
        steps->NextAction();
        EXPECT_EQ(Told(), "");
    }
}

TEST_F(CoreTest, AVoterRunsItsCallOnTheLastVoteOnly) {
    // Nothing expected means done at once. Votes of 2 and 2 pass the 3 expected: a fault and no
    // call. With 3, 1, 1 the first finishes it and the two late ones are faults.
    struct {
        int expected;
        std::vector<int> votes;
        std::string told;
        size_t faults;
    } cases[] = {{0, {}, "done", 0},     {0, {1}, "done", 1}, {3, {1, 1}, "", 0},
                 {3, {2, 1}, "done", 0}, {3, {2, 2}, "", 1},  {3, {3, 1, 1}, "done", 2}};
    for (auto& one : cases) {
        faults.clear();
        auto voter = New<Voter>(one.expected, [] { Note("done"); });
        for (int votes : one.votes) voter->Add(votes);
        EXPECT_EQ(Told(), one.told) << voter->ToString();
        EXPECT_EQ(faults.size(), one.faults) << voter->ToString();
    }
}
