/*
 * Drives the screen stack through opening, popups, closing, going back and clearing, and checks
 * the order of hooks, the stack and what is visible. A request is queued first and carried out by
 * a later frame, so the tests run a chosen number of frames between a call and its check; that
 * number is often the point of the test. The notes of TestScreen give the order of events, while
 * Stack, Visible and isFree give the state once things rest. The last tests turn to binding by
 * name, reloading, places on the canvas and the template checker.
 */
#include "ScreensTest.h"

#include "engine/render/Camera.h"
#include "framework/ui/ScreenTemplates.h"

TEST_F(ScreensTest, AScreenSlidesOverAnotherInTheOrderThatOthersRelyOn) {
    Open("AB");
    Open("A");  // B has been loaded: what follows happens in one frame
    EventCenter::Register(Events::UIOpenStart, [](const std::string& name) { Note("*start:" + name); });
    EventCenter::Register(Events::UIOpenComplete, [](const std::string& name) { Note("*opened:" + name); });
    EventCenter::Register(Events::Event_OpenUI, [](const std::string& name) { Note("*open:" + name); });
    EventCenter::Register(Events::UICloseStart, [](const std::string& name) { Note("*closing:" + name); });
    EventCenter::Register(Events::Event_CloseUI, [](const std::string& name) { Note("*close:" + name); });
    auto b = UIController::Open("B", UITweenType::Left, {7});
    // Open returns the controller before the request is carried out, so there is still time to add
    // callbacks for this very opening.
    b->OnOpenComplete.Add([](UITweenType type) { Note("(B " + EnumName(type) + ")"); });
    UIController::Get("A")->onSequenceComplete.Add(
        [](UITweenType type) { Note("(A " + EnumName(type) + ")"); });
    // Other code depends on this order. On opening, the screen's own hook comes before the event;
    // on closing, the "*closing" event comes before CloseStart. B is fully announced before A
    // begins to leave.
    Frames(1);
    EXPECT_EQ(Told(),
              "B.OpenStart *start:B B.Enter B.Refresh:7 *open:B A.Exit *closing:A A.CloseStart *close:A");
    // The stack takes further requests at this point, although both screens are still sliding.
    EXPECT_TRUE(isFree());
    EXPECT_EQ(Visible(), "AB");
    EXPECT_LT(b->viewBase()->transform().localPosition().x,
              0);  // it comes from the left and pushes A out to the right
    EXPECT_GT(UIController::Get("A")->viewBase()->transform().localPosition().x, 0);
    Frames(5);
    // A ends with Right, because it leaves on the side opposite to the one B comes from. Callbacks
    // on a controller run after the hook of its screen.
    EXPECT_EQ(Told(), "B.OpenComplete *opened:B (B Left) A.CloseComplete (A Right)");
    EXPECT_EQ(Visible(), "B");
    EXPECT_EQ(Stack(), "ABAB");
}

TEST_F(ScreensTest, RequestsRunOneAtATimeAndClosesFirst) {
    Open("A");
    UIController::Popup("B", UITweenType::Fade);
    UIController::Popup("C", UITweenType::Fade);
    // One frame carries out one request: B is on the stack and C still waits.
    Frames(1);
    EXPECT_EQ(Stack(), "AB");
    // Asked for after C, but closes are taken first.
    UIController::Close("B", UITweenType::Fade);
    Frames(1);
    EXPECT_EQ(Stack(), "A") << "the close goes before C";
    EXPECT_TRUE(UIController::isBusy());
    EXPECT_FALSE(UIController::canPhysiceback());
    // C is still waiting and not on the stack, so there is nothing to close and its opening stays
    // in the queue.
    EXPECT_EQ(UIController::Close("C", UITweenType::None), nullptr);  // not open yet
    Frames(3);
    EXPECT_EQ(Stack(), "A") << "a close holds everything until its transition is over";
    Frames(10);
    EXPECT_EQ(Stack(), "AC");
    EXPECT_EQ(Visible(), "AC");
    EXPECT_TRUE(isFree());
}

TEST_F(ScreensTest, AScreenThatWasMadeReadyOpensOnceAndAtOnce) {
    Open("A");
    // Loads the screen without putting it on the stack or showing it, so the Open below needs a
    // single frame.
    UIController::Get("B")->Prepare();
    Frames(3);
    EXPECT_EQ(Visible() + Stack(), "AA");
    Told();
    UIController::Open("B", UITweenType::None);
    Frames(1);
    EXPECT_EQ(Visible(), "B");

    UIController::Get("C")->Prepare();
    UIController::Open("C", UITweenType::None);  // while it still comes
    Told();
    Frames(5);
    EXPECT_EQ(Visible(), "C");
    EXPECT_EQ(Stack(), "ABC");
    // One object each for A, B and C: the opening of C joined the loading already under way
    // instead of making a second object.
    EXPECT_EQ(canvas->transform().Find("Windows")->childCount(), 3);
}

TEST_F(ScreensTest, GoingBackClosesWhatLiesAbove) {
    auto modelOf = [](const char* name) -> UIModel& { return UIController::Get(name)->viewBase()->model; };
    Open("ABC");
    // Insertion looks for A on the stack and closes what lies above it, here B and C. The screen
    // left behind is C, and this is A's second visit.
    UIController::Open("A", UITweenType::None, OpenFlag::Insertion);
    Frames(5);
    EXPECT_EQ(Stack(), "A");
    EXPECT_EQ(Visible(), "A");
    EXPECT_EQ(modelOf("A").direction, UIOpenDirection::Backward);
    EXPECT_EQ(modelOf("A").lastUI, UIController::Get("C"));
    EXPECT_EQ(modelOf("A").visitCount, 2);

    Open("BA");  // A stands twice now
    EXPECT_EQ(Stack(), "ABA");
    // Without Insertion the second A was put on top, so going back removes that one and leaves the
    // A at the bottom.
    UIController::Back();
    Frames(5);
    EXPECT_EQ(Stack(), "AB");
    EXPECT_EQ(Visible(), "B");

    // D is not on the stack, so Insertion finds no place to return to: what was there goes, and
    // the direction is Forward.
    UIController::Open("D", UITweenType::None, OpenFlag::Insertion);  // not among them
    Frames(5);
    EXPECT_EQ(Stack(), "D");
    EXPECT_EQ(Visible(), "D");
    EXPECT_EQ(modelOf("D").direction, UIOpenDirection::Forward);
}

TEST_F(ScreensTest, TheScreenOnTopIsOnlyRefreshed) {
    Open("A");
    auto& model = UIController::Get("A")->viewBase()->model;
    // A value that a fresh opening would replace; it must survive a mere refresh, hence the check
    // for at least 9.
    model.time = 9;
    UIController::Open("A", UITweenType::Left, {"again"});
    UIController::Popup("B", UITweenType::None);
    Frames(1);
    EXPECT_EQ(Told(), "A.Refresh:again");
    EXPECT_EQ(model.direction, UIOpenDirection::Stay);
    EXPECT_GE(model.time, 9);
    Frames(1);
    EXPECT_EQ(Stack(), "AB") << "the next request begins in the next frame";

    // Hidden, it opens anew, and does not close itself.
    Frames(5);
    UIController::Close("B", UITweenType::None);
    Frames(5);
    // A is hidden but still on top. It needs a full opening now, not just a refresh, and must not
    // run its closing hooks on the way.
    UIController::Get("A")->isVisiable(false);
    Told();
    UIController::Open("A", UITweenType::None);
    Frames(5);
    EXPECT_EQ(Told(), "A.OpenStart A.Enter A.Refresh A.OpenComplete");
    EXPECT_EQ(Visible(), "A");
}

TEST_F(ScreensTest, APopupLeavesTheScreenBelowAndRefreshesItWhenItGoes) {
    Open("A");
    UIController::Popup("B", UITweenType::Fade);
    Frames(8);
    EXPECT_EQ(Visible(), "AB");
    EXPECT_EQ(UIController::Get("B")->sceneObject()->parent()->name, "TopWindow");
    Told();
    // Both calls mean B. The notes below hold a single exit, so the second request must not close
    // A in its place.
    UIController::Back();
    UIController::Close("B", UITweenType::Fade);  // again, before anything happened
    Frames(1);
    // A was visible all along and gets no opening hooks, only a refresh with the direction
    // Backward, at the moment B starts to leave.
    EXPECT_EQ(Told(), "B.Exit B.CloseStart A.Refresh");
    EXPECT_EQ(UIController::Get("A")->viewBase()->model.direction, UIOpenDirection::Backward);
    EXPECT_TRUE(UIController::isBusy());
    Frames(8);
    EXPECT_EQ(Told(), "B.CloseComplete");
    EXPECT_TRUE(isFree());
    // The fade has taken alpha down, and it must be back at 1 or the next opening would be
    // invisible.
    EXPECT_FLOAT_EQ(UIController::Get("B")->sceneObject()->GetComponent<CanvasGroup>()->alpha, 1);
    UIController::Back();  // nothing is left below
    Frames(3);
    EXPECT_EQ(Stack(), "A");
}

TEST_F(ScreensTest, NoPopupStaysOverAScreenThatIsOpenedFromPopups) {
    Open("A");
    for (auto popup : {"B", "C"}) UIController::Popup(popup, UITweenType::None);
    Frames(5);
    EXPECT_EQ(Visible(), "ABC");
    Open("D");
    // The popups B and C are hidden but stay on the stack, while A remains visible under D.
    EXPECT_EQ(Visible(), "AD");
    EXPECT_EQ(Stack(), "ABCD");
    // Going back uncovers the popups from the top: C alone first, and B only when C has gone.
    for (auto shown : {"AC", "AB", "A"}) {  // one after another on the way back
        UIController::Back();
        Frames(5);
        EXPECT_EQ(Visible(), shown);
    }
}

TEST_F(ScreensTest, AScreenThatIsAskedForAgainAsAPopupHidesNothingForGood) {
    Open("A");
    auto popup = [this](const char* name) {
        UIController::Popup(name, UITweenType::None);
        Frames(5);
    };
    // B is asked for a second time while it lies under C. It moves to the top instead of standing
    // twice, so after one step back the stack is "AC" and not "ABC".
    for (auto name : {"B", "C", "B"}) popup(name);
    for (auto shown : {"AC", "A"}) {
        UIController::Back();
        Frames(5);
        EXPECT_EQ(Visible(), shown);
        EXPECT_EQ(Stack(), shown);
    }
    Open("D");
    // D is already open as a screen when it is asked for as a popup. One step back must then lead
    // to A and not leave it hidden.
    popup("D");
    UIController::Back();
    Frames(5);
    EXPECT_EQ(Visible(), "A");
}

// Levels are entered and left at any moment.
TEST_F(ScreensTest, ClearingTheStackAtAnyMomentLeavesTheScreensUsable) {
    struct {
        const char* what;
        std::function<void()> begin;
    } cases[] = {
        {"first opening", [] { UIController::Open("C", UITweenType::Fade); }},
        {"opening", [] { UIController::Open("A", UITweenType::Left); }},
        {"popup", [] { UIController::Popup("D", UITweenType::Scale); }},
        {"close", [] { UIController::Close("B", UITweenType::Fade); }},
        {"back", [] { UIController::Back(); }},
    };
    // Five actions, two flags and eight moments make 160 rounds. The moments run from 0, before
    // the request has been carried out, to 7 frames later, so that the clearing falls into
    // loading, transition and rest.
    for (auto& one : cases)
        for (bool destroy : {true, false})
            for (bool all : {true, false})
                for (int moment = 0; moment < 8; moment++) {
                    SCOPED_TRACE(std::string(one.what) + (destroy ? " destroy" : "") + (all ? " all" : "") +
                                 " after " + std::to_string(moment));
                    Open("AB");
                    one.begin();
                    Frames(moment);
                    UIController::ClearStack(destroy, all);
                    // Without all, one screen may stay on the stack.
                    EXPECT_LE(UIController::WinCount(), all ? 0 : 1);
                    Frames(12);
                    ASSERT_TRUE(isFree());
                    // Whatever was cut off must have left no mask, freeze or half-finished
                    // transition behind, so a normal opening has to succeed now.
                    UIController::Open("A", UITweenType::Fade, OpenFlag::Insertion);
                    Frames(12);
                    ASSERT_TRUE(isFree());
                    ASSERT_EQ(UIController::currentUI(), UIController::Get("A"));
                    ASSERT_TRUE(UIController::Get("A")->isVisiable());
                    // Empties the stack for the next round, which starts with Open("AB") again.
                    UIController::ClearStack(true, true);
                    Frames(2);
                    ASSERT_EQ(Visible(), "");
                }
    // Two thumbs at once: one opens a screen, the other enters a level.
    Open("A");
    UIController::Open("B", UITweenType::None);
    // The clearing drops the opening of B, which was asked for before it, but not that of C, which
    // comes after.
    UIController::ClearStack(true, true);
    UIController::Open("C", UITweenType::None);
    Frames(12);
    EXPECT_EQ(Stack(), "C");
    // Closes that were asked for may find nothing left.
    std::erase(faults, "当前页面为空,无法关闭当前界面");
    EXPECT_TRUE(faults.empty()) << faults[0];
}

TEST_F(ScreensTest, AFailureEndsOnlyItself) {
    Open("A");
    // There is no template of this name. The failed opening must release the mask and leave A as
    // it was.
    UIController::Open("Nowhere", UITweenType::Fade);
    Frames(5);
    EXPECT_TRUE(isFree());
    EXPECT_EQ(Stack(), "A");
    EXPECT_EQ(Visible(), "A");

    for (std::string hook :
         {"Start", "OpenStart", "Enter", "Refresh", "OpenComplete", "Exit", "CloseStart", "CloseComplete"}) {
        SCOPED_TRACE(hook);
        // The screens are destroyed, so that the Start hook runs again in the next round.
        UIController::ClearStack(true, true);
        Open("A");
        faults.clear();
        // Set after A has been opened, so the failure strikes while B comes and A leaves, and
        // again on the way back. Open passes no arguments, so "Refresh" matches the hook as well.
        TestScreen::throwsIn = hook;
        Open("B");
        UIController::Back();
        Frames(5);
        TestScreen::throwsIn.clear();
        EXPECT_FALSE(faults.empty());
        EXPECT_TRUE(isFree());
        // Stack and visible screens are both "A": B is gone and A is back, whichever hook failed.
        EXPECT_EQ(Stack() + " " + Visible(), "A A");
    }
}

TEST_F(ScreensTest, AScreenThatIsDestroyedWhenCoveredCanStillBeClosed) {
    Write("UI/D/D.prefab", R"({"rect": {"hold": "Fill"}, "TestScreen": {"destroyViewOnClose": true}})");
    Open("DA");
    // The view of D was destroyed when A covered it, but D keeps its place on the stack. Closing
    // it has no view to animate and must still come to an end.
    EXPECT_FALSE(UIController::Get("D")->isActive());
    UIController::Close("D", UITweenType::Fade);
    Frames(2);
    EXPECT_TRUE(isFree());
    EXPECT_EQ(Stack(), "A");
    UIController::Close("A", UITweenType::None);
    UIController::Close("A", UITweenType::None);  // finds nothing left when its turn comes
    Frames(6);
    EXPECT_TRUE(isFree());
    EXPECT_EQ(Stack(), "");
}

TEST_F(ScreensTest, TransitionsTakeTheValuesOfTheirOpening) {
    auto a = UIController::Open("A", UITweenType::Scale);
    // Set after Open but before the first frame, so these values belong to this opening. The scale
    // stays 0 during the delay and then grows for one second.
    a->SetTweenDelay(0.5f);
    a->SetTweenInterval(1);
    Frames(2);
    EXPECT_FLOAT_EQ(a->viewBase()->transform().localScale().x, 0);
    Frames(10);
    EXPECT_NEAR(a->viewBase()->transform().localScale().x, 0.6f, 0.11f);
    TimeHelper::Pause();  // the game stands still, its screens don't
    Frames(6);
    EXPECT_FLOAT_EQ(a->viewBase()->transform().localScale().x, 1);
    TimeHelper::Continue();
    // A quick way back from the middle of a slide.
    UIController::Open("B", UITweenType::Left);
    Frames(4);
    // A is on its way out to the side when it is called back with a fade. A fade does not move
    // anything, so the place has to be reset to the middle or A would stay where the slide had
    // left it.
    UIController::Open("A", UITweenType::Fade, OpenFlag::Insertion);
    Frames(8);
    EXPECT_EQ(a->viewBase()->transform().localPosition(), Vector3());
    EXPECT_EQ(Visible(), "A");
}

TEST_F(ScreensTest, TouchesDoNothingWhileScreensMove) {
    // A press and a release in the middle of a 1920 by 1080 screen, where okBtn lies. The frames
    // are short, so a tap fits into a running transition.
    auto tap = [this] {
        for (bool down : {true, false}) {
            Input::SetFinger(0, {960, 540}, down);
            Frames(1, 0.02f);
        }
    };
    int clicks = 0;
    Open("A");
    UIController::Get("A")->viewBase().As<TestScreen>()->okBtn->AddListener([&] { clicks++; });
    tap();
    EXPECT_EQ(clicks, 1);
    UIController::Popup("B", UITweenType::Scale);
    Frames(2, 0.02f);
    EXPECT_TRUE(isFree()) << "the stack is ready for more, but the new screen still moves";
    // This tap must count nothing: with A's click the sum below would be 12 and not 1 + 10 = 11.
    tap();
    Frames(8);
    UIController::Get("B")->viewBase().As<TestScreen>()->okBtn->AddListener([&] { clicks += 10; });
    tap();
    // The 10 comes from B alone. B lies over A, so A's button gets no touch although A is still
    // visible.
    EXPECT_EQ(clicks, 11);
    UIController::Close("B", UITweenType::Fade);
    Frames(1, 0.02f);
    tap();
    EXPECT_EQ(clicks, 11);
}

TEST_F(ScreensTest, SequencesShowOneScreenAfterAnother) {
    Open("A");
    auto rewards = UISequence::Create("rewards");
    rewards->Add("B", UITweenType::None, OpenFlag::Inorder, {1});
    rewards->Add("C", UITweenType::None);
    rewards->OnComplete([] { Note("done"); });
    EXPECT_EQ(UISequence::GetSequence("rewards"), rewards.operator Ref<UISequence>());
    // B is shown as a popup over A. C waits until B has been closed, and the sequence completes
    // when the last of them has gone.
    rewards->Popup();
    Frames(4);
    EXPECT_EQ(Visible(), "AB");
    UIController::Back();
    Frames(8);
    EXPECT_EQ(Visible(), "AC");
    Told();
    UIController::Back();
    Frames(4);
    EXPECT_TRUE(Told().ends_with("C.CloseComplete done"));
    // A finished sequence is no longer found under its name.
    EXPECT_EQ(UISequence::GetSequence("rewards"), nullptr);

    auto more = New<UISequence>();
    for (auto name : {"B", "C"}) more->Add(name, UITweenType::None);
    more->OnComplete([] { Note("stopped"); });
    more->Popup();
    Frames(4);
    Told();
    // Ends the sequence at once: the callback runs inside this call, and C does not follow when B
    // is closed.
    more->Interrupt();
    EXPECT_EQ(Told(), "stopped");
    UIController::Back();
    Frames(8);
    EXPECT_EQ(Visible(), "A");

    more = New<UISequence>();
    for (auto name : {"B", "C"}) more->Add(name, UITweenType::None);
    more->Popup();
    // Gives up the test's only reference while C is still to come; the sequence must live on until
    // it has finished.
    more = nullptr;
    Frames(4);
    UIController::Back();
    Frames(8);
    EXPECT_EQ(Visible(), "AC") << "it goes on, though nobody keeps it";
}

TEST_F(ScreensTest, ElementsFindTheirFieldsByName) {
    Write("UI/D/D.prefab", R"({"rect": {}, "TestScreen": {}, "children": [
        {"name": "Panel", "rect": {}, "children": [{"name": "okBtn", "rect": {}, "UIBtnBase": {}},
        {"name": "tabs", "rect": {}, "children": [{"rect": {}, "UIBtnBase": {}}, {"rect": {}}, {"rect": {}, "UIBtnBase": {}}]}]}]})");
    Open("D");
    auto view = UIController::Get("D")->viewBase().As<TestScreen>();
    // The template names neither field. okBtn is found by its object's name although it lies a
    // level deeper, and tabs takes the children that have a UIBtnBase, two out of three.
    ASSERT_TRUE(view->okBtn);
    EXPECT_EQ(view->okBtn->sceneObject().parent()->name, "Panel");
    EXPECT_EQ(view->okBtn->window, view);
    EXPECT_EQ(view->tabs.size(), 2u);
}

TEST_F(ScreensTest, AReloadedScreenComesFromItsChangedTemplate) {
    UIController::Popup("A", UITweenType::Fade, {5});
    Frames(8);
    Told();
    // okBtn is null here on purpose, since the new template has no such object. The delay of 3
    // shows that the new file was read.
    Write("UI/A/A.prefab", R"({"rect": {}, "TestScreen": {"delay": 3, "okBtn": null}})");
    UIController::Get("A")->ReloadUI([] { Note("ready"); });
    Frames(3);
    auto view = UIController::Get("A")->viewBase();
    EXPECT_EQ(view->delay, 3);
    EXPECT_EQ(view->sceneObject().parent()->name, "TopWindow");
    // The reloaded screen starts anew and gets its argument 5 again, but does not play its
    // entrance, so there is no "Enter".
    EXPECT_EQ(Told(), "A.Start A.OpenStart A.Refresh:5");
    Frames(31);
    EXPECT_EQ(Told(), "A.OpenComplete ready");
}

TEST_F(ScreensTest, PlacesOfTheScreenAreFoundOnTheCanvas) {
    Screen::SetSize(1280, 720);
    Frames(1);
    auto same = [](Vector2 a, Vector2 b) { return (a - b).Length() < 0.1f; };
    // At 1280 by 720 the canvas still measures 1920 by 1080, a factor of 1.5. The corner is 1280 *
    // 1.5 - 960 = 960 and 720 * 1.5 - 540 = 540 from the middle.
    EXPECT_TRUE(same(UIController::ConvertScreenToUI({1280, 720}), {960, 540}));
    auto& eye = SceneObject::Create("Eye").AddComponent<Camera>();
    EXPECT_TRUE(same(UIController::Convert3DToUI(eye, {0, 0, 5}), {0, 0}));
    EXPECT_GT(UIController::Convert3DToUI(eye, {1, 1, 5}).x, 100);
    // The same point straight ahead, but in pixels of the screen: half of 1280 and half of 720.
    EXPECT_TRUE(same(UIController::Convert3DToUIWorld(eye, {0, 0, 5}), {640, 360}));
    EXPECT_TRUE(same(UIController::Convert3DToUI(nullptr, {1, 1, 5}), {}));
    auto rect = [this](Hold hold, Vector2 at, Vector2 size) -> RectTransform& {
        auto& made =
            static_cast<RectTransform&>(SceneObject::Create<RectTransform>("Rect", canvas).transform());
        made.Fasten(hold);
        made.anchoredPosition(at);
        made.sizeDelta(size);
        return made;
    };
    auto &list = rect(Hold::Center, {100, 0}, {400, 400}), &item = rect(Hold::TopLeft, {0, 0}, {200, 100});
    // The middle of item lies at -960 + 100 = -860 and 540 - 50 = 490 on the canvas. Seen from
    // list, which stands 100 to the right, that is -960 and 490.
    EXPECT_TRUE(same(UIController::ConverUI2NewParent(list, item, nullptr), {-960 + 100 - 100, 540 - 50}));
}

TEST_F(ScreensTest, TheCheckerNamesWhatATemplateLacksAndWhatItHasTooMuch) {
    auto check = [this](const std::string& root) {
        // The length goes into the file name, so that texts of different length are separate
        // assets and an earlier one is not read again; even "Back" and "Bak" differ by one.
        Write("UI/D/D" + std::to_string(root.size()) + ".prefab", root);
        std::string all;
        // Cuts off what stands before the first ": ", so that the messages can be compared without
        // it.
        for (auto& fault : ScreenTemplates::Check("UI/D/D" + std::to_string(root.size()) + ".prefab"))
            all += fault.substr(fault.find(": ") + 2) + "; ";
        return all;
    };
    const std::string ok =
        R"({"name": "okBtn", "rect": {}, "UIBtnBase": {}}, {"name": "tabs", "rect": {}, "children": [{"name": "first", "rect": {}, "UIBtnBase": {}}]})";
    EXPECT_EQ(check(R"({"rect": {}, "TestScreen": {}, "children": [)" + ok + "]}"), "");
    // A field given as null or as an empty list is meant to be empty, so nothing is reported as
    // missing.
    EXPECT_EQ(check(R"({"rect": {}, "TestScreen": {"okBtn": null, "tabs": []}})"), "");
    EXPECT_EQ(
        check(
            R"({"rect": {}, "TestScreen": {"tabs": []}, "children": [{"name": "okBtn", "rect": {}}, {"name": "oldBtn", "rect": {}}]})"),
        "TestScreen finds no UIBtnBase named \"okBtn\"; TestScreen has no field for \"oldBtn\"; ");
    // What the loader says counts, too.
    EXPECT_EQ(check(R"({"rect": {}, "TestScreen": {"dealy": 1}, "children": [)" + ok + "]}"),
              "no such field; ");
    // The button's target is its parent, the screen. A call that the screen does not know is
    // reported with its name, here the misspelt "Bak".
    for (std::string call : {"Back", "Bak"})
        EXPECT_EQ(check(R"({"rect": {}, "TestScreen": {}, "children": [{"name": "Way", "rect": {},
                           "UIBtnBase": {"onClick": [{"target": "..", "call": ")" +
                        call + "\"}]}}, " + ok + "]}"),
                  call == "Back" ? "" : "nothing answers to \"Bak\"; ");

    Write(
        "UI/Parts/Screen.prefab",
        R"({"rect": {}, "children": [{"name": "Safe", "rect": {}, "children": [{"name": "Title", "rect": {}, "Text": {}}]}]})");
    Write("UI/Parts/Button.prefab", R"({"parameters": {"text": ""}, "rect": {}, "UIBtnBase": {}})");
    // What Write produces goes straight back through the checker, so a class with fields must get
    // objects for them. The two templates written above serve as its parts.
    EXPECT_EQ(check(ScreenTemplates::Write("TestScreen")), "")
        << "a first template has all that its class wants";
    EXPECT_EQ(check(ScreenTemplates::Write("A/TestScreen")), "");
    EXPECT_THROW(ScreenTemplates::Write("Nobody"), std::runtime_error);
}
