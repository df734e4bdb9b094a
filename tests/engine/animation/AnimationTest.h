/*
 * Common ground for the animation tests: a fixture with its own folder of files, a list of what
 * was logged above Info, and frames stepped by hand. TearDown empties the global state, so that no
 * test sees another's objects, assets or clock.
 */
#pragma once

#include <gtest/gtest.h>

#include "../../TestFolder.h"
#include "engine/animation/Animation.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Director.h"
#include "engine/asset/Assets.h"
#include "engine/object/Log.h"
#include "engine/object/World.h"
#include "engine/time/Time.h"

using namespace Engine;

// Frames by hand, and files that a test writes for itself.
struct AnimationTest : testing::Test {
    const TestFolder folder;
    std::vector<std::string> faults;
    LogListener listener{[this](Log::Level level, const std::string& line) {
        if (level != Log::Level::Info) faults.push_back(line);
    }};

    void SetUp() override {
        Classes::Add<Transform>();
        AddAssetClasses();
        AddAnimationClasses();
        Assets::AddRoot(folder);
    }
    void TearDown() override {
        World::Clear();
        Animation::Clear();
        Assets::Clear();
        Time::Reset();
    }
    void Write(const char* name, const char* text) { folder.Write(name, text); }
    // Passes on the delta that Time reports, not the seconds given, so time scale has its effect.
    void Frame(float seconds) {
        Time::Advance(seconds);
        Animation::Update(Time::deltaTime());
        World::EndFrame(Time::deltaTime());
    }
};
