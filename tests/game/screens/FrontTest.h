#pragma once

#include "../GameTest.h"
#include "engine/input/Input.h"
#include "framework/core/loading/Loading.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/UILoading.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"
#include "game/flow/GamePlay.h"
#include "game/player/weapons/WeaponClasses.h"
#include "game/screens/ScreensClasses.h"

// The game as it is, without a window, on an empty data folder.
struct FrontTest : GameTest {
    FrontTest() { options.seconds = 0.01f; }  // long over: see HasQuit

    void SetUp() override { Run(); }
    void Run() { GameTest::Run("Start", {AddWeaponClasses, AddScreenClasses}); }

    static void PressBack() {
        Input::SetKey("Escape", true);
        Frames(1);
        Input::SetKey("Escape", false);
        Frames(10);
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
