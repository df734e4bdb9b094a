/*
 * Checks what a scripted run stands on: the options it starts with, the conditions it asks of
 * State, and the step files it plays. A test registers functions under names in State, conditions
 * written as text read them, and ScriptedRun goes on by one Update per frame and logs the step
 * that fails. State is shared, so the tests that fill it clear it at their end.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/loop/ScriptedRun.h"
#include "engine/loop/Stage.h"
#include "engine/loop/State.h"
#include "engine/object/Log.h"
#include "engine/time/Time.h"

using namespace Engine;

TEST(Options, AreCheckedBeforeTheGameStarts) {
    auto parse = [](std::vector<const char*> words) {
        // Parse takes the arguments as main gets them, with the program's name first.
        words.insert(words.begin(), "lamplit");
        return Options::Parse(int(words.size()), const_cast<char**>(words.data()));
    };
    EXPECT_EQ(parse({"--resolution", "1920x1080", "--seed", "7"}).width, 1920);
    // "2x" is refused although it begins with a number, and "--seconds" because its value is
    // missing.
    for (std::vector<const char*> wrong : std::vector<std::vector<const char*>>{{"--resolution", "wide"},
                                                                                {"--resolution", "1x1"},
                                                                                {"--seconds"},
                                                                                {"--seconds", "-1"},
                                                                                {"--seed", "2x"},
                                                                                {"--fast"},
                                                                                {"--scene", "Arena"}})
        EXPECT_THROW(parse(wrong), std::runtime_error) << wrong[0];
}

TEST(State, ComparesFields) {
    State::Add("player", [] { return Json{{"hp", 60}, {"name", "Lin Wu"}, {"at", {1.5, 0, 2}}}; });
    State::Add("screens", [] { return Json{"GameUI", "BagUI"}; });
    // Dots lead into objects and lists alike: player.at.0 is 1.5. A missing field equals null.
    for (const char* holds :
         {"player.hp > 50", "player.hp == 60", "player.name == Lin Wu", "player.at.0 >= 1.5",
          "screens has BagUI", "player.mana == null", "player.hp != 61"})
        EXPECT_TRUE(State::Holds(holds)) << holds;
    // A missing field makes a comparison false, whereas a malformed condition throws.
    for (const char* fails : {"player.hp < 50", "player.mana > 0", "screens has MainUI", "monsters.0.hp > 0"})
        EXPECT_FALSE(State::Holds(fails)) << fails;
    EXPECT_THROW(State::Holds("player.hp"), std::runtime_error);
    EXPECT_THROW(State::Holds("player.hp ~ 3"), std::runtime_error);
    State::Clear();
}

TEST(ScriptedRun, GoesThroughItsStepsAndNamesTheOneThatFails) {
    std::string file = testing::TempDir() + "steps.play", other = testing::TempDir() + "more.play";
    // The unnamed stream closes at the end of the statement, so the steps are on disk before they
    // are read.
    std::ofstream(file) << "# a comment\nwait 1\nplay more.play\nwait 9\n";
    std::ofstream(other) << "until clock > 3\nexpect clock < 4\nuntil clock > 100 2\n";
    double clock = 0;
    State::Add("clock", [&] { return Json(clock); });
    std::vector<std::string> faults;
    auto listener = LogListener::ErrorsInto(faults);
    ScriptedRun run;
    run.Read(file);
    while (run.Update(0.1f) && clock < 50) clock += 0.1;
    EXPECT_TRUE(run.failed());
    // The third step begins just after 3 and may take 2 seconds, so the run fails near 5 and never
    // gets to "wait 9".
    EXPECT_NEAR(clock, 5, 0.2);
    ASSERT_EQ(faults.size(), 1u);
    EXPECT_TRUE(faults[0].starts_with(other + ":3: until clock > 100 2: did not come true, it is "))
        << faults[0];

    // Far too much to print: a message has to cut the value short, which the limit of 600 bytes
    // below checks.
    State::Add("crowd", [] { return Json(std::vector<std::string>(9999, "柳")); });
    size_t longest = 0;
    LogListener lines([&](auto, auto& line) { longest = std::max(longest, line.size()); });
    for (auto& [condition, why] : std::vector<std::pair<std::string, std::string>>{
             {"clok < 4", "the state has no clok"}, {"crowd has 刘", "does not hold, it is [\"柳\","}}) {
        std::ofstream(other) << "expect " << condition << "\n";
        ScriptedRun unmet;
        unmet.Read(other);
        unmet.Update(0.1f);
        EXPECT_TRUE(faults.back().starts_with(other + ":1: expect " + condition + ": " + why))
            << faults.back();
    }
    EXPECT_LT(longest, 600u);
    State::Clear();
}
