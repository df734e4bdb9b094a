/*
 * Feeds raw key and axis states into Input and checks what InputSystem tells those who registered.
 * The callbacks append words to one string, and Frame runs a single update and takes that string
 * away, so each expectation covers exactly one frame. The first test is about buttons, the second
 * about which source steers when several move.
 */
#include "game/player/input/InputSystem.h"

#include <gtest/gtest.h>

#include "engine/input/Input.h"

namespace {

struct InputSystemTest : testing::Test {
    std::string told;

    void SetUp() override { InputSystem::Init(New<AsyncLoadProcess>()); }
    // Ends the run and then clears the simulated keys, so that nothing held by one test reaches
    // the next.
    void TearDown() override {
        EndOfRun::Run();
        Input::Clear();
    }
    std::string Frame() {
        Input::Update();
        return std::exchange(told, "");
    }
};

}  // namespace

TEST_F(InputSystemTest, EachKeyAndButtonTellsWhoRegistered) {
    struct Case {
        InputKeys input;
        std::vector<std::string> sources;
    };
    for (auto& [input, sources] :
         std::vector<Case>{{InputKeys::AttackBtn, {"Mouse Left", "Pad A", "Pad RB", "Pad RT"}},
                           {InputKeys::CrouchBtn, {"C", "Pad RSD"}},
                           {InputKeys::DodgeBtn, {"Space", "Pad X"}},
                           {InputKeys::RunBtn, {"Left Shift"}},
                           {InputKeys::JoystickY, {"F", "Pad Y"}},
                           {InputKeys::MenuBtn, {"Pad Menu"}}}) {
        // The callbacks get names because the same ones are handed in again to unregister them.
        Callback<> down([this] { told += "down "; }), up([this] { told += "up "; });
        InputSystem::RegisterKeyDown(input, down);
        InputSystem::RegisterKeyUp(input, up);
        for (auto& source : sources) {
            Input::SetKey(source, true);
            EXPECT_EQ(Frame(), "down ") << source;
            EXPECT_EQ(Frame(), "") << source << " is held";
            // Both changes happen between two updates. Neither may be lost, and they are told in
            // the order in which they came.
            Input::SetKey(source, false), Input::SetKey(source, true);
            EXPECT_EQ(Frame(), "up down ") << "pressed again at once";
            Input::SetKey(source, false);
            EXPECT_EQ(Frame(), "up ");
            Input::SetKey(source, true), Input::SetKey(source, false);
            EXPECT_EQ(Frame(), "down up ") << "a quick tap";
        }
        InputSystem::UnRegisterKeyDown(input, down);
        InputSystem::UnRegisterKeyUp(input, up);
        Input::SetKey(sources[0], true);
        EXPECT_EQ(Frame(), "");
        // Lets go and spends a frame on it, so that the next input starts with no key down.
        Input::SetKey(sources[0], false);
        Frame();
    }
}

TEST_F(InputSystemTest, WhatMovesFirstLeadsTheWayUntilItRests) {
    // Writes the direction in whole tenths, so that half a push of the stick reads as 5,0 and a
    // full key as 0,10.
    InputSystem::RegisterGetInput(InputKeys::LeftJoyStick, Callback<Vector2>([this](Vector2 way) {
                                      told += std::to_string(int(way.x * 10)) + "," +
                                              std::to_string(int(way.y * 10)) + " ";
                                  }));
    EXPECT_EQ(Frame(), "") << "nothing moves";
    Input::SetAxis("LSH", 0.5f);
    EXPECT_EQ(Frame(), "5,0 ");
    Input::SetKey("W", true);
    EXPECT_EQ(Frame(), "5,0 ") << "the stick has it";
    // The change of leader takes two frames: first the stick's rest is told as 0,0, then W, held
    // all the while, takes over. The cross waits in the same way until W is let go.
    Input::SetAxis("LSH", 0);
    EXPECT_EQ(Frame(), "0,0 ");
    EXPECT_EQ(Frame(), "0,10 ");
    Input::SetAxis("DPadH", -1);
    EXPECT_EQ(Frame(), "0,10 ");
    Input::SetKey("W", false);
    EXPECT_EQ(Frame(), "0,0 ");
    EXPECT_EQ(Frame(), "-10,0 ");
    Input::SetAxis("DPadH", 0);
    EXPECT_EQ(Frame(), "0,0 ");
    EXPECT_EQ(Frame(), "") << "that it rests is told once";
}
