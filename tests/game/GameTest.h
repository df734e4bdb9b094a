#pragma once

#include <gtest/gtest.h>

#include <filesystem>

#include "../TestFolder.h"
#include "Checkout.h"
#include "engine/asset/Assets.h"
#include "engine/asset/Scenes.h"
#include "engine/loop/Stage.h"
#include "framework/core/CoreClasses.h"
#include "framework/data/DataClasses.h"
#include "framework/data/SaveThread.h"
#include "framework/ui/UIClasses.h"
#include "framework/ui/UIController.h"
#include "game/data/GameDataClasses.h"
#include "game/flow/FlowClasses.h"

using namespace Engine;
using namespace Module;

// The game without a window, frame by frame, on an empty data folder.
struct GameTest : testing::Test {
    const TestFolder folder;
    Options options;

    GameTest() {
        static bool hasRoots = false;
        if (!std::exchange(hasRoots, true)) {
            Assets::AddRoot(InBuild("bundles"));
            Assets::AddRoot(InCheckout("content/bundles"));
        }
        options.headless = true;
        options.seed = 1;
        options.data = folder;
    }
    void TearDown() override { Quit(); }

    // In this scene, with the classes of these rooms beside those that every other room stands on.
    void Run(const std::string& scene, std::initializer_list<void (*)()> rooms) {
        Stage::Open(options);
        for (auto add : {AddCoreClasses, AddDataClasses, AddUIClasses, AddGameDataClasses, AddFlowClasses})
            add();
        for (auto add : rooms) add();
        Scenes::Load(scene, false, nullptr);
    }
    static void Quit() {
        Stage::Close();
        SaveThread::Finish();
    }

    static void Frames(int count, float seconds = 0.05f) {
        while (count--) Stage::Frame(seconds);
    }
    template <class Predicate>
    static bool Until(Predicate predicate, float seconds = 30) {
        for (float time = 0; time < seconds && !predicate(); time += 0.05f) Frames(1);
        return predicate();
    }
    // How often the player's progress was written: after each time the game may end.
    int Commits() const {
        std::ifstream file(folder / "Data.db-wal", std::ios::binary);
        std::string journal{std::istreambuf_iterator<char>(file), {}};
        auto number = [&](size_t at) {
            unsigned value = 0;
            for (size_t i = at; i < at + 4; i++) value = value << 8 | uint8_t(journal.at(i));
            return value;
        };
        constexpr size_t header = 32, frameHeader = 24;
        int commits = 0;
        for (size_t at = header; at < journal.size(); at += frameHeader + number(8))
            if (number(at + 4)) commits++;
        return commits;
    }
    static std::string Top() {  // the screen that lies over the others
        auto top = UIController::currentUI();
        return top ? top->m_winName : "";
    }
};
