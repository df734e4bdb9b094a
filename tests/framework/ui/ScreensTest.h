/*
 * Builds the screen frame from templates written by the test and reports what the frame does as
 * short strings. SetUp registers the classes, writes the templates and instantiates the root;
 * TestScreen then notes its hooks through Say as they are called, and Told hands those notes to
 * the test. Stack, Visible and isFree read the state of the frame, so that a test compares letters
 * instead of objects.
 */
#pragma once

#include "../core/CoreTest.h"
#include "engine/asset/Template.h"
#include "engine/input/Input.h"
#include "engine/platform/Screen.h"
#include "engine/ui/Canvases.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/Loading.h"
#include "framework/data/SaveThread.h"
#include "framework/ui/Bindings.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/RootCanvas.h"
#include "framework/ui/Setting.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIClasses.h"
#include "framework/ui/UICommpont.h"
#include "framework/ui/UIController.h"
#include "framework/ui/UISequence.h"

// A screen that tells what happens to it.
class TestScreen : public UIViewBase {
    LAMPLIT_OBJECT(TestScreen, (UIViewBase), okBtn, tabs)

public:
    Ref<UIBtnBase> okBtn;
    std::vector<Ref<UIBtnBase>> tabs;
    static inline std::string throwsIn;  // "Refresh": this hook fails

    void Say(const std::string& hook) {
        // The note comes before the throw, so a failing hook still shows in Told. The name is
        // compared whole: with throwsIn at "Refresh", a refresh with the argument 7 says
        // "Refresh:7" and does not throw.
        Note(winName + "." + hook);
        if (hook == throwsIn) throw std::runtime_error("thrown in " + hook);
    }
    void OnChildStart() override { Say("Start"); }
    void OnOpenStart() override { Say("OpenStart"); }
    void OnOpenComplete() override { Say("OpenComplete"); }
    void OnCloseStart() override { Say("CloseStart"); }
    void OnCloseComplete() override { Say("CloseComplete"); }
    void Refresh(const Args& args) override {
        Say("Refresh" + (args.empty() ? "" : ":" + args[0].ToString()));
    }
    void EnterAnimator(std::function<void()> finish) override {
        // If Say throws, the base animator is not started and finish is not handed on, so the
        // frame has to end the opening by itself.
        Say("Enter"), UIViewBase::EnterAnimator(finish);
    }
    void ExitAnimator(std::function<void()> finish) override {
        Say("Exit"), UIViewBase::ExitAnimator(finish);
    }
};

// The real frame with the screens' fixed objects, on a screen of the reference size, and the templates of
// screens A to D.
struct ScreensTest : CoreTest {
    SceneObject* canvas = nullptr;

    void SetUp() override {
        CoreTest::SetUp();
        // Templates name their components as text, so the classes are registered before the root
        // is instantiated below.
        AddUIClasses();
        Bindings::Add<TestScreen>();
        Screen::SetSize(1920, 1080);
        Write(
            "UI/Root.prefab",
            R"({"name": "UIRoot", "children": [{"name": "Canvas", "rect": {}, "Canvas": {}, "RootCanvas": {}, "CanvasFiter": {}, "children": [
            {"name": "PrefabUI", "rect": {"hold": "Fill", "size": [0, 0]}, "children": [{"name": "WinPos", "rect": {"hold": "Fill", "size": [0, 0]}, "children": [
                {"name": "Left", "rect": {"position": [-1920, 0]}}, {"name": "Right", "rect": {"position": [1920, 0]}},
                {"name": "Up", "rect": {"position": [0, 1080]}}, {"name": "Down", "rect": {"position": [0, -1080]}}]}]},
            {"name": "Windows", "rect": {"hold": "Fill", "size": [0, 0]}}, {"name": "TopWindow", "rect": {"hold": "Fill", "size": [0, 0]}},
            {"name": "Mask", "active": false, "rect": {"hold": "Fill", "size": [0, 0]}, "Image": {"color": "#00000000"}, "UIMask": {"bg": "."}}]}]})");
        for (std::string name : {"A", "B", "C", "D"})
            Write(
                "UI/" + name + "/" + name + ".prefab",
                R"({"rect": {"hold": "Fill", "size": [0, 0]}, "Image": {}, "TestScreen": {}, "children": [{"name": "okBtn", "rect": {}, "Image": {}, "UIBtnBase": {}}]})");
        auto& root = Assets::Get<Template>("UI/Root.prefab")->Instantiate();
        root.name = "UIRoot";
        canvas = root.children()[0].Get();
        Frames(1);
        Told();
    }
    void TearDown() override {
        // throwsIn is static and would otherwise make the screens of the next test fail.
        TestScreen::throwsIn.clear();
        SaveThread::Finish();
        CoreTest::TearDown();
    }

    static std::string Stack() {
        std::string names;
        // Bottom first; a screen that stands twice appears twice, as in "ABA".
        for (auto& ui : UIController::winList()) names += ui->m_winName;
        return names;
    }
    static std::string Visible() {
        std::string names;
        // The letters come in this fixed order, whatever the order on the stack.
        for (std::string name : {"A", "B", "C", "D"})
            if (UIController::Get(name)->isVisiable()) names += name;
        return names;
    }
    static bool isFree() {
        // The mask is checked as well, because a mask left active would show a freeze that was not
        // undone.
        return !UIController::isBusy() && !UICommpont::isFreezed() &&
               !UICommpont::Mask()->sceneObject().activeSelf();
    }
    // Opens them one after another and lets everything come to rest.
    void Open(const std::string& names) {
        for (char name : names) {
            UIController::Open(std::string(1, name), UITweenType::None);
            Frames(5);
        }
        // The notes of the openings are dropped, so a test reads just what follows.
        Told();
    }
};
