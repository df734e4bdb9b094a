/*
 * Gives the framework tests a common ground: a headless stage whose frames are run by hand, an
 * entry object with its pool root, and a log of events. Test code calls Note, and Told hands out
 * what was noted and empties it, so that a check covers just what came since the last one. Errors
 * logged meanwhile gather in faults.
 */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "../../TestFolder.h"
#include "engine/loop/Stage.h"
#include "framework/core/CoreClasses.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/run/Above.h"
#include "framework/core/run/GameEntry.h"
#include "framework/core/run/SystemUpdate.h"
#include "framework/core/time/Clock.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/waits/Async.h"

using namespace Engine;
using namespace Module;

// Whatever happens, in the order in which it happens.
inline std::string events;
inline void Note(const std::string& event) {
    events += (events.empty() ? "" : " ") + event;
}
inline std::string Told() {
    return std::exchange(events, "");
}

class TestEntry : public GameEntry<TestEntry> {
    LAMPLIT_OBJECT(TestEntry, (GameEntry<TestEntry>))

public:
    void Back() override { Note("back"); }
    void OnPause() override { Note("pause"); }
    void OnContinue() override { Note("continue"); }
    void OnFrame() override {
        GameEntry::OnFrame();
        SystemUpdate::Update();
    }
};

// The real frame without a window, an entry object with its pool, and a folder for content.
struct CoreTest : testing::Test {
    const TestFolder folder;
    // Declared before the listener that writes into it, so that it is destroyed after it.
    std::vector<std::string> faults;
    LogListener listener = LogListener::ErrorsInto(faults);
    TestEntry* entry = nullptr;

    void SetUp() override {
        Options options;
        options.headless = true;
        options.seed = 1;
        options.data = folder / "data";
        std::filesystem::create_directories(folder / "Scenes");
        Stage::Open(options);
        AddCoreClasses();
        Assets::AddRoot(folder);
        // Created inactive: its pool root, entry and place among the kept objects are set up
        // before SetActive(true) wakes it.
        auto& object = SceneObject::Create("GamePlay", nullptr, false);
        SceneObject::Create("PoolRoot", &object);
        entry = &object.AddComponent<TestEntry>();
        entry->dontDestroy.push_back(object);
        object.SetActive(true);
        // Drops what starting up has noted, so a test begins with an empty log.
        Told();
    }
    void TearDown() override {
        Stage::Close();
        Told();
    }
    void Frames(int count, float seconds = 0.1f) {
        while (count--) Stage::Frame(seconds);
    }
    void Write(const std::string& name, const std::string& text) { folder.Write(name, text); }
};
