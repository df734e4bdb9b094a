/*
 * Checks how Input sorts changes into frames. Fingers and keys are set between frames, through
 * Input as a script does or through Devices as a hand does, and Input::Update() turns them into
 * touches with phases and keys that go down or up. Both ways feed the same static state, which is
 * cleared after each test.
 */
#include <gtest/gtest.h>

#include "engine/input/Devices.h"
#include "engine/input/Input.h"

using namespace Engine;

namespace {

struct InputTest : testing::Test {
    void TearDown() override { Input::Clear(); }

    // The fingers of the next frame: "0 began, 3 still".
    static std::string Frame() {
        // Indexed by the phase's number, so the order must be that of Touch::Phase.
        const char* names[] = {"began", "moved", "still", "ended"};
        Input::Update();
        std::string all;
        for (auto& touch : Input::touches())
            all += (all.empty() ? "" : ", ") + std::to_string(touch.finger) + " " + names[int(touch.phase)];
        return all;
    }
};

}  // namespace

TEST_F(InputTest, FingersComeInOrderAndThePointerFollowsTheFirst) {
    Input::SetFinger(3, {10, 10}, true);
    Input::SetFinger(0, {50, 50}, true);
    EXPECT_EQ(Frame(), "3 began, 0 began");
    Input::SetFinger(3, {30, 10}, true);
    EXPECT_EQ(Frame(), "3 moved, 0 still");
    EXPECT_EQ(Input::touches()[0].delta.x, 20);
    EXPECT_EQ(Input::pointer().x, 30);
    Input::SetFinger(3, {30, 10}, false);
    EXPECT_EQ(Frame(), "3 ended, 0 still");
    // The ended finger is gone one frame later, and the pointer passes to the next in line, the
    // one at 50.
    EXPECT_EQ(Frame(), "0 still");
    EXPECT_EQ(Input::pointer().x, 50);
}

TEST_F(InputTest, ATapBetweenTwoFramesIsStillATap) {
    Input::SetFinger(0, {1, 1}, true);
    Input::SetFinger(0, {1, 1}, false);
    Input::SetFinger(0, {9, 9}, true);  // and the next one follows at once
    // A finger begins or ends once a frame, so the three changes wait their turn over three
    // frames.
    EXPECT_EQ(Frame(), "0 began");
    EXPECT_EQ(Frame(), "0 ended");
    EXPECT_EQ(Frame(), "0 began");
    EXPECT_EQ(Input::touches()[0].position.x, 9);

    // Keys don't wait: down and up both show in the same frame.
    Input::SetKey("W", true);
    Input::SetKey("W", false);
    Input::Update();
    EXPECT_TRUE(Input::wentDown("W") && Input::wentUp("W") && !Input::isDown("W"));
}

TEST_F(InputTest, WhatAKeyPutsInActsInTheSameFrame) {
    // Called during Update, when the keys of the frame are known but its touches are not yet made
    // up.
    Input::hands = [] {
        if (!Input::wentDown("W")) return;
        Input::SetFinger(5, {10, 10}, true);
        Input::SetFinger(5, {10, 60}, true);
    };
    Input::SetKey("W", true);
    EXPECT_EQ(Frame(), "5 began");
    EXPECT_EQ(Input::touches()[0].position.y, 60);
    EXPECT_EQ(Input::touches()[0].delta.y, 50) << "where it came down is not forgotten";
}

TEST_F(InputTest, AHandOnTheMouseLeavesTheScriptsFingersAndKeysAlone) {
    Input::SetFinger(0, {100, 100}, true);
    // Same number, other source: the script's finger neither moves to 5 nor ends.
    Devices::Finger(0, {5, 5}, true);
    Devices::Finger(0, {5, 5}, false);
    EXPECT_EQ(Frame(), "0 began");
    EXPECT_EQ(Input::touches()[0].position.x, 100);
    Input::SetFinger(0, {100, 100}, false);
    EXPECT_EQ(Frame(), "0 ended");

    Input::SetKey("Space", true);
    Devices::Key("Space", true);
    // The hand still holds the key, so it goes up only when the last of the two lets go.
    Input::SetKey("Space", false);
    Input::Update();
    EXPECT_TRUE(Input::isDown("Space") && !Input::wentUp("Space"));
    Devices::Key("Space", false);
    Input::Update();
    EXPECT_TRUE(!Input::isDown("Space") && Input::wentUp("Space"));
}

TEST_F(InputTest, AHeldKeyGoesDownOnce) {
    for (int frame = 0; frame < 3; frame++) {
        Input::SetKey("Escape", true);
        Input::Update();
        EXPECT_EQ(Input::backPressed(), frame == 0);
    }
}

TEST_F(InputTest, LettersOfALineAreNoCommands) {
    Devices::Key("W", true);  // still walking
    Input::Listen(true);
    Devices::Key("B", true);
    Devices::Key("Backspace", true);
    // Letting go still counts while a line is typed; otherwise W would stay pressed and the walk
    // go on.
    Devices::Key("W", false);
    Input::Update();
    EXPECT_FALSE(Input::wentDown("B") || Input::isDown("W"));
    EXPECT_TRUE(Input::wentDown("Backspace"));
}

TEST_F(InputTest, AxesComeFromKeysAndPads) {
    Input::SetKey("A", true);
    // Read without an Update between. Left counts -1 and right +1, so both together give 0.
    EXPECT_EQ(Input::Axis("Horizontal"), -1);
    Input::SetKey("Right", true);
    EXPECT_EQ(Input::Axis("Horizontal"), 0);
    Input::SetAxis("LSV", 0.5f);
    EXPECT_EQ(Input::Axis("LSV"), 0.5f);
    EXPECT_EQ(Input::Axis("Nothing"), 0);
}
