/*
 * Plays coroutine methods, tweens and sequences in frames of chosen length, so no test waits for a
 * real clock. Frames advances Time first, then lets Routines and Tweens act on the new time, and
 * ends the World's frame last. Most tests work on one Gong, whose log or position shows how far
 * things have come. Routines, Tweens, World and Time are shared by the whole program, so TearDown
 * clears them between tests.
 */
#include <gtest/gtest.h>

#include "engine/object/World.h"
#include "engine/time/Routines.h"
#include "engine/time/Time.h"
#include "engine/time/Tween.h"

using namespace Engine;

namespace {

struct Gong : Component {
    LAMPLIT_OBJECT(Gong, (Component))
    std::string log;

    // Runs in the caller up to the first co_await; later pieces run from Routines::Update. The
    // exception at the end stays within the method and doesn't reach Frames.
    Method Ring(int times) {
        log += "begin ";
        for (int i = 0; i < times; i++) {
            co_await Routines::Seconds(*this, 1);
            log += "ring ";
        }
        throw std::runtime_error("the gong fell");
    }
};

struct TimeTest : testing::Test {
    Gong& gong = SceneObject::Create("gong").AddComponent<Gong>();
    void TearDown() override {
        Routines::Clear();
        Tweens::Clear();
        World::Clear();
        Time::Reset();
    }
    void Frames(int count, float seconds) {
        while (count--) {
            Time::Advance(seconds);
            Routines::Update();
            Tweens::Update();
            World::EndFrame(Time::deltaTime());
        }
    }
};

}  // namespace

TEST_F(TimeTest, AMethodRunsAtOnceUntilItsFirstWaitAndKeepsItsFailure) {
    gong.Ring(2);
    EXPECT_EQ(gong.log, "begin ");
    // Four half-second frames make 2 seconds, enough for both waits and the throw after them.
    Frames(4, 0.5f);
    EXPECT_EQ(gong.log, "begin ring ring ");
    EXPECT_EQ(Routines::waiting(), 0);
}

TEST_F(TimeTest, AWaitingMethodKeepsItsObject) {
    struct Pause {
        Suspended& kept;
        bool await_ready() { return false; }
        // Hands the suspended frame to the test, which decides when it goes on.
        void await_suspend(std::coroutine_handle<> frame) { kept = Suspended(frame); }
        void await_resume() {}
    };
    struct Bell : Object {
        Method Wait(Suspended& kept) { co_await Pause{kept}; }
    };
    Suspended kept;
    auto bell = New<Bell>();
    Ref<Bell> ref = bell;
    bell->Wait(kept);
    // The test's own hold ends here, so only the suspended method keeps the Bell alive until
    // Resume lets it finish.
    bell = nullptr;
    EXPECT_TRUE(ref);
    kept.Resume();
    EXPECT_FALSE(ref);
}

TEST_F(TimeTest, ARoutineEndsWithItsHost) {
    gong.Ring(5);
    gong.sceneObject().SetActive(false);
    // Two seconds would be enough for a ring, both while inactive and after waking, yet none may
    // come.
    Frames(1, 2);
    gong.sceneObject().SetActive(true);
    Frames(1, 2);
    EXPECT_EQ(gong.log, "begin ");
    Ref<Gong> ref(gong);
    gong.Ring(5);
    World::Destroy(gong.sceneObject());
    Frames(2, 2);
    EXPECT_EQ(ref.Raw(), nullptr) << "the suspended method no longer pins it";
}

TEST_F(TimeTest, TweensTakeTheirStartAfterTheDelayAndDieWithTheirTarget) {
    Transform& place = gong.transform();
    int completed = 0;
    Ref<Tween> move(Tweens::MoveLocal(place, {10, 0, 0}, 2).Delay(1).SetEase(Ease::Linear).OnComplete([&] {
        completed++;
    }));
    Frames(1, 0.5f);
    place.localPosition({4, 0, 0});
    // Now 2 seconds in, 1 past the delay and so halfway: from 4 to 10 gives 7. A start taken at
    // creation would give 5.
    Frames(1, 1.5f);
    EXPECT_NEAR(place.localPosition().x, 7, 0.001);
    Frames(1, 1);
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(move);
    Tweens::MoveLocal(place, {0, 0, 0}, 1).Id("way").OnComplete([&] { completed++; });
    // A killed tween doesn't report completion, so the count stays at 1.
    Tweens::Kill("way");
    Tweens::MoveLocal(place, {0, 0, 0}, 1).OnComplete([&] { completed++; });
    World::Destroy(gong.sceneObject());
    Frames(3, 1);
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(Tweens::count(), 0);
}

TEST_F(TimeTest, ASequencePlaysItsPartsInTheirTime) {
    std::string log;
    Transform& place = gong.transform();
    Sequence()
        .Append(Tweens::MoveLocal(place, {2, 0, 0}, 1).SetEase(Ease::Linear))
        .Call([&] { log += "there "; })
        .Wait(1)
        .Append(
            Tweens::MoveLocal(place, {0, 0, 0}, 1).SetEase(Ease::Linear).OnComplete([&] { log += "back "; }))
        .Play();
    Frames(1, 0.5f);
    EXPECT_NEAR(place.localPosition().x, 1, 0.001);
    // At 1.5 seconds the move has ended and the call has run, but the wait lasts until 2.
    Frames(1, 1);
    EXPECT_EQ(log, "there ");
    EXPECT_NEAR(place.localPosition().x, 2, 0.001);
    Frames(2, 1);
    EXPECT_EQ(log, "there back ");
    EXPECT_NEAR(place.localPosition().x, 0, 0.001);

    Sequence()
        .Append(Tweens::MoveLocal(place, {2, 0, 0}, 2).OnComplete([&] { log += "never "; }))
        .Call([&] { log += "over "; })
        .Play();
    Frames(1, 1);
    // The move is halfway when its target goes. Its own callback is dropped, while the sequence
    // still reaches the call after it.
    World::Destroy(gong.sceneObject());
    Frames(2, 1);
    EXPECT_EQ(log, "there back over ") << "a part ends silently with its target";
}
