#pragma once

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/asset/Assets.h"
#include "engine/asset/Scenes.h"
#include "engine/input/Input.h"
#include "engine/loop/Stage.h"
#include "framework/core/CoreClasses.h"
#include "framework/core/Loading.h"
#include "framework/core/TimeHelper.h"
#include "framework/data/DataClasses.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/data/SaveThread.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/UIClasses.h"
#include "framework/ui/UIController.h"
#include "framework/ui/UILoading.h"
#include "game/data/GameDataClasses.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"
#include "game/flow/FlowClasses.h"
#include "game/flow/GamePlay.h"
#include "game/screens/ScreensClasses.h"

// The game as it is, without a window, on an empty data folder.
struct FrontTest : testing::Test {
    static inline int made = 0;
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() /
        ("lamplit-front-" + std::to_string(getpid()) + "-" + std::to_string(made++));

    void SetUp() override {
        std::filesystem::remove_all(folder);
        Run();
    }
    void TearDown() override {
        Quit();
        std::filesystem::remove_all(folder);
    }
    void Run() {
        static bool hasRoots = false;
        if (!std::exchange(hasRoots, true)) {
            Assets::AddRoot(LAMPLIT_BUILD "/bundles");
            Assets::AddRoot(LAMPLIT_ROOT "/content/bundles");
        }
        Options options;
        options.headless = true;
        options.seed = 1;
        options.data = folder;
        options.seconds = 0.01f;  // long over: see HasQuit
        Stage::Open(options);
        AddCoreClasses();
        AddDataClasses();
        AddUIClasses();
        AddGameDataClasses();
        AddFlowClasses();
        AddScreenClasses();
        Scenes::Load("Start", false, nullptr);
    }
    void Quit() {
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
    static void PressBack() {
        Input::SetKey("Escape", true);
        Frames(1);
        Input::SetKey("Escape", false);
        Frames(10);
    }
    static std::string Top() {
        auto top = UIController::currentUI();
        return top ? top->m_winName : "";
    }
    // Asked once: a run that nobody ended would still play one frame, and end then.
    static bool HasQuit() {
        auto before = Time::frame();
        Stage::Run();
        return Time::frame() == before;
    }
    template <class Screen>
    static Ref<Screen> View() {
        return UIController::Get(Screen::className)->viewBase().template As<Screen>();
    }
    static std::string Question() {  // what the dialog says
        auto popup = World::FindComponent<CommonPopup>();
        return CommonPopup::isPopup && popup ? popup->content->text : "";
    }
    static void Answer(int button) {
        World::FindComponent<CommonPopup>()->buttons[size_t(button)].button->Click();
        Frames(2);
    }
};
