/*
 * Stores values under keys, starts the store afresh and checks what it reads back from
 * Preferences.json. The fixture gives the store its own folder, and Restart makes it forget what
 * it holds in memory, so that a later read has to come from disk. Saving goes through SaveThread,
 * so SaveThread::Finish must run before a test looks at the folder or changes a file in it.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "../../TestFolder.h"
#include "engine/object/Log.h"
#include "engine/platform/Storage.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/data/SaveThread.h"

using namespace Module;
namespace fs = std::filesystem;

class Preferences : public testing::Test {
protected:
    void SetUp() override {
        SaveThread::Finish();
        Restart();
    }
    // What the next start of the game sees.
    void Restart() {
        SaveThread::Finish();
        // A lookup while the folder is another one makes the store let go of its values; the first
        // lookup after the return reads the file again.
        Storage::SetFolder(folder.string() + "-elsewhere");
        LocalFileMgr::ContainKey("");
        Storage::SetFolder(folder);
    }
    const TestFolder folder;
};

TEST_F(Preferences, KeepValuesInTheirForms) {
    LocalFileMgr::SetInt("runs", 5);
    LocalFileMgr::SetFloat("volume", 0.3f);
    LocalFileMgr::SetBool("mute", true);
    LocalFileMgr::SetDateTime("day", DateTime(2025, 3, 7, 21, 5, 1));
    LocalFileMgr::SetVector2Int("screen", {1920, 1080}, '_');
    LocalFileMgr::SetVector2("stick", {0.25f, -3}, '|');
    LocalFileMgr::Record("seen");
    LocalFileMgr::AddStringArray("doors", "hall");
    LocalFileMgr::AddStringArray("doors", "井");
    LocalFileMgr::AddStringArray("doors", "stage");
    // Takes out "hall" and moves the other two down, so their order is kept.
    LocalFileMgr::RemoveStringArrayAtIndex("doors", 0);
    Restart();
    EXPECT_EQ(LocalFileMgr::GetInt("runs", 9), 5);
    EXPECT_EQ(LocalFileMgr::GetFloat("volume"), 0.3f);
    EXPECT_EQ(LocalFileMgr::GetString("mute"), "True");
    EXPECT_TRUE(LocalFileMgr::GetBool("mute"));
    // Dates are kept as month/day/year with a twelve-hour clock: 21:05:01 becomes 9:05:01 PM.
    EXPECT_EQ(LocalFileMgr::GetString("day"), "3/7/2025 9:05:01 PM");
    EXPECT_EQ(LocalFileMgr::GetDateTime("day"), DateTime(2025, 3, 7, 21, 5, 1));
    EXPECT_EQ(LocalFileMgr::GetString("screen"), "1920_1080");
    EXPECT_EQ(LocalFileMgr::GetVector2Int("screen", '_'), (Vector2Int{1920, 1080}));
    EXPECT_EQ(LocalFileMgr::GetVector2("stick", '|').y, -3);
    EXPECT_TRUE(LocalFileMgr::ContainKey("seen"));
    EXPECT_EQ(LocalFileMgr::GetStringArray("doors"), (std::vector<std::string>{"井", "stage"}));
}

TEST_F(Preferences, AbsentAndForeignValuesReadAsEmpty) {
    EXPECT_EQ(LocalFileMgr::GetInt("k"), 0);
    EXPECT_EQ(LocalFileMgr::GetInt("k", 5), 5);
    EXPECT_EQ(LocalFileMgr::GetDateTime("k"), DateTime());
    EXPECT_FALSE(LocalFileMgr::GetStringArray("k"));
    EXPECT_FALSE(LocalFileMgr::RemoveKey("k"));
    // Spaces around the word and its case don't matter, but a number isn't a truth value: "1"
    // reads as false.
    LocalFileMgr::SetString("k", " true ");
    EXPECT_TRUE(LocalFileMgr::GetBool("k"));
    LocalFileMgr::SetString("k", "1");
    EXPECT_FALSE(LocalFileMgr::GetBool("k"));
    Log::Quiet(true);
    // Without a '_' there is one part, "1", which becomes x, and y stays 0.
    EXPECT_EQ(LocalFileMgr::GetVector2Int("k", '_'), (Vector2Int{1, 0}));
    // An index past the end must leave the key in place, which RemoveKey confirms below.
    LocalFileMgr::RemoveStringArrayAtIndex("k", 7);
    Log::Quiet(false);
    EXPECT_TRUE(LocalFileMgr::RemoveKey("k"));
}

TEST_F(Preferences, ClearingLeavesNoFile) {
    LocalFileMgr::SetInt("runs", 5);
    LocalFileMgr::RemoveAllKey();
    SaveThread::Finish();
    EXPECT_TRUE(fs::is_empty(folder));
}

TEST_F(Preferences, ADamagedFileGivesWayToTheOneBefore) {
    LocalFileMgr::SetInt("runs", 5);
    // Finishing here makes two saves of it, so that the file with 6 has a predecessor with 5.
    SaveThread::Finish();
    LocalFileMgr::SetInt("runs", 6);
    SaveThread::Finish();
    // The text breaks off inside the second key, so even the complete 6 before it must not be
    // used.
    std::ofstream(folder / "Preferences.json") << "{\"runs\": 6, \"vol";
    Log::Quiet(true);
    Restart();
    EXPECT_EQ(LocalFileMgr::GetInt("runs"), 5);
    Log::Quiet(false);
    EXPECT_TRUE(fs::exists(folder / "Preferences.json.damaged1"));
}

TEST_F(Preferences, AreReadAsSomebodyWroteThemByHand) {
    for (auto* text : {"{\"QualitySetting\": 2}", "{\"QualitySetting\": 2}\n"}) {
        // The stream is a temporary, closed at the end of this statement, so the text is on disk
        // before Restart.
        std::ofstream(folder / "Preferences.json") << text;
        Restart();
        EXPECT_EQ(LocalFileMgr::GetInt("QualitySetting"), 2) << text;
    }
}
