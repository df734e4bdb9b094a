/*
 * Presses, holds and drags user interface controls with simulated fingers and keys, and checks
 * what their listeners are told. Add() puts a control on the canvas, Finger() and Tap() move a
 * finger and pass frames, and listeners write words into the log that Told() returns and empties.
 * Some tests replace static hooks such as AboveUI::playSound or registerKey, which outlive a test
 * and so are set back to functions that do nothing. Later tests change the screen size, deliver
 * key presses directly or feed a phone's keyboard callbacks.
 */
#include "ScreensTest.h"

#include "framework/data/Analytics.h"
#include "framework/data/SDKManager.h"
#include "framework/ui/AboveUI.h"
#include "framework/ui/BlackMaskChange.h"
#include "framework/ui/BtnClickEvent.h"
#include "framework/ui/KeyPress.h"
#include "framework/ui/PhoneInputField.h"
#include "framework/ui/ToggleTree.h"
#include "framework/ui/TouchScale.h"
#include "framework/ui/UIFitTools.h"
#include "framework/ui/UIScrollBase.h"
#include "framework/ui/UIToggle.h"

namespace {

struct ControlsTest : ScreensTest {
    void SetUp() override {
        ScreensTest::SetUp();
        AboveUI::playSound = [](const std::string& name) { Note("~" + name); };
    }
    void TearDown() override {
        AboveUI::playSound = [](auto&) {};
        ScreensTest::TearDown();
    }
    // In the middle of the canvas, 100 units wide and high.
    template <class T>
    T& Add(const std::string& name, std::function<void(T&)> prepare = nullptr, Vector2 at = {},
           SceneObject* parent = nullptr) {
        // Created inactive and activated last, so prepare can set configuration and references
        // before the control starts.
        auto& object = SceneObject::Create<RectTransform>(name, parent ? parent : canvas, false);
        static_cast<RectTransform&>(object.transform()).anchoredPosition(at);
        object.AddComponent<Image>();
        T& made = object.AddComponent<T>();
        if (prepare) prepare(made);
        object.SetActive(true);
        return made;
    }
    void Finger(Vector2 at, bool down = true, int finger = 0) {
        // Positions are offsets from the middle of a screen of 1920 by 1080, and each call passes
        // one frame in which the controls see the change.
        Input::SetFinger(finger, Vector2{960, 540} + at, down);
        Frames(1);
    }
    void Tap(Vector2 at = {}) { Finger(at), Finger(at, false); }
};

}  // namespace

TEST_F(ControlsTest, AButtonTellsItsPressItsHoldingAndItsClick) {
    Analytics::plantForms = {{E_AnalyticsType::GA, {{"pressed", 0, 0, "Go", 9}}}};
    auto& button = Add<UIBtnBase>("Go", [](UIBtnBase& one) {
        one._config.flag = UIButtonFlag::Analystics, one._config.audio = "tick";
    });
    button.AddListener([] { Note("click"); });
    button.AddListener([](int tab, std::string name) { Note(name + std::to_string(tab)); }, 3,
                       std::string("tab"));
    button.AddPointDown([](ButtonTriggerType) { Note("down"); });
    button.AddPointUp([](ButtonTriggerType how) { Note(how == ButtonTriggerType::Point ? "up" : "off"); });
    button.AddPointing(
        [](float time, const char* what) { Note(what + std::to_string(int(time * 10 + 0.5f))); }, "held");
    TimeHelper::Pause();  // buttons are held in paused games, too
    Finger({});
    Frames(1);
    Finger({}, false);
    // The frame of the press already counts as held, the click follows the release, and the sound
    // comes after the listeners.
    EXPECT_EQ(Told(), "down held1 held2 up click tab3 ~tick");
    TimeHelper::Continue();

    Finger({});
    Told();
    button.sceneObject().SetActive(false);
    EXPECT_EQ(Told(), "off");
    Finger({}, false);
    button.sceneObject().SetActive(true);
    button.interactable = false;
    Tap();
    EXPECT_EQ(Told(), "up") << "one that is out of use hears the release only";
    // Out of use, the button takes no click from OnClickAction(), while Click() goes through and
    // is counted.
    button.OnClickAction();
    EXPECT_EQ(button.clickCount(), 1);
    button.Click();
    EXPECT_EQ(button.clickCount(), 2);
    button.ReturnToPool();
    Told();
    button.Click();
    EXPECT_EQ(Told(), "~tick");
    // The finger's click and two calls of Click() take 9 down to 6.
    EXPECT_EQ(Analytics::plantForms[0].info[0].maxSendCount, 6) << "one event for each click";
    Analytics::plantForms.clear();
}

TEST_F(ControlsTest, AHeldButtonKeepsAnotherFromBeingClicked) {
    auto& other = Add<UIBtnBase>("Other", nullptr, {300, 0});
    auto& button = Add<UIBtnBase>("Go");
    button.rejectBtn = {other};
    Finger({300, 0}, true, 1);
    Told();
    Tap();
    EXPECT_EQ(button.clickCount(), 0);
    EXPECT_EQ(Told(), "");
    Finger({300, 0}, false, 1);
    Tap();
    EXPECT_EQ(button.clickCount(), 1);
}

TEST_F(ControlsTest, AShopMayNotHaveAButton) {
    struct {
        NoChannelLogical logical;
        bool active, usable;
    } cases[] = {{NoChannelLogical::None, true, true},
                 {NoChannelLogical::Hide, false, true},
                 {NoChannelLogical::Uninteractive, true, false}};
    for (auto& one : cases) {
        auto& button = Add<UIBtnBase>("Buy", [&](UIBtnBase& made) {
            made._config.channel = ChannelType::TapTap, made._config.logical = one.logical;
        });
        EXPECT_EQ(button.sceneObject().activeSelf(), one.active);
        EXPECT_EQ(button.interactable, one.usable);
        button.AddListener([] { Note("bought"); });
        button.Click();
        EXPECT_EQ(Told(), "");
        // Adding a press listener hides the button in each of the three cases, and OnActive(true)
        // doesn't bring it back.
        button.AddPointDown([](ButtonTriggerType) {});
        EXPECT_FALSE(button.sceneObject().activeSelf());
        button.OnActive(true);
        EXPECT_FALSE(button.sceneObject().activeSelf());
        World::DestroyNow(button.sceneObject());
    }
}

TEST_F(ControlsTest, OneToggleOfAGroupIsOn) {
    auto& group = Add<UIToggleGroup>("Group");
    std::vector<UIToggle*> toggles;
    for (int i = 0; i < 3; i++)
        toggles.push_back(&Add<UIToggle>(
            std::to_string(i), [&](UIToggle& one) { one.toggleGroup(group), one._config.audio = "tick"; },
            {i * 200.0f, 200}));
    Frames(1);
    EXPECT_TRUE(toggles[0]->isOn());
    group.AddListener(
        [](const Ref<UIToggle>& toggle, bool on) { Note(toggle->sceneObject().name + (on ? "+" : "-")); });
    Told();
    Tap({400, 200});
    EXPECT_EQ(Told(), "0- 2+ ~tick");
    EXPECT_EQ(group.currentIndex(), 2);
    // With three toggles 3 is out of range and changes nothing, so the log has only the move from
    // 2 to 1.
    group.NotifyToggleOn(3);
    group.NotifyToggleOn(1);
    EXPECT_EQ(Told(), "2- 1+");
    EXPECT_EQ(group.currentIndex(), 1);
    toggles[0]->interactable = false;
    Tap({0, 200});
    EXPECT_EQ(Told(), "~tick") << "it sounds, and nothing changes";

    EXPECT_EQ(Add<UIToggle>("Child", nullptr, {}, &group.sceneObject()).toggleGroup(),
              Ref<ToggleGroup>(group));
    auto& alone = Add<UIToggle>("Alone", nullptr, {0, -200});
    alone.isOn(true);
    EXPECT_EQ(alone.index(), -1);

    Write("UI/Tab.prefab", R"({"rect": {}, "Image": {}, "UIToggle": {}})");
    // A count of 0 still calls back, with an empty list, so whoever waits for it isn't left
    // waiting.
    for (int count : {0, 3})
        group.CreatToggle<UIToggle>(
            "UI/Tab.prefab", group.transform(), count,
            [](auto& made) { Note("made" + std::to_string(made.size())); }, true);
    Frames(5);
    EXPECT_EQ(Told(), "made0 made3");
    // Three from the start, Child, which found the group through its parent, and three from the
    // prefab; Alone belongs to none.
    EXPECT_EQ(group.toggles.size(), 7u);
}

TEST_F(ControlsTest, ATreeOfTabsComesBackAsItWas) {
    auto& root = Add<ToggleTree>("Root");
    std::vector<ToggleTree*> tabs;
    for (int i = 0; i < 3; i++) {
        tabs.push_back(&Add<ToggleTree>("Tab", nullptr, {i * 200.0f, 300}));
        tabs[i]->parent(root);
        tabs[i]->AddListener([](ToggleTreeStation, ToggleTreeStation to,
                                int tab) { Note(std::to_string(tab) + EnumName(to)); },
                             i);
    }
    auto& leaf = Add<ToggleTree>("Leaf", nullptr, {0, -300});
    leaf.parent(*tabs[1]);
    EXPECT_EQ(leaf.layer(), 2);
    EXPECT_EQ(leaf.root(), Ref<ToggleTree>(root));
    EXPECT_EQ(tabs[2]->index(), 2);

    root.station(ToggleTreeStation::On);
    Told();
    root.NotifyToggleOn(0);
    Tap({200, 300});
    EXPECT_EQ(Told(), "0On 0Off 1On");
    leaf.station(ToggleTreeStation::On);
    // Turning the root off makes the whole branch Unactive, but each tab keeps what it was: tab 1
    // and the leaf come back On, the others Off.
    root.station(ToggleTreeStation::Off);
    EXPECT_EQ(Told(), "0Unactive 1Unactive 2Unactive");
    EXPECT_EQ(leaf.station(), ToggleTreeStation::Unactive);
    root.station(ToggleTreeStation::On);
    EXPECT_EQ(Told(), "0Off 1On 2Off");
    EXPECT_EQ(leaf.station(), ToggleTreeStation::On);
    tabs[1]->SetStation(false, ToggleTreeStation::On);
    EXPECT_EQ(Told(), "");
}

TEST_F(ControlsTest, ADragPadTellsEveryFrameOfAFinger) {
    auto& pad = Add<UIScrollBase>("Pad");
    // Gives a screen position as an offset from the middle, while by() prints a vector as it is;
    // that is why a release at offset 30,0 reads up990,540.
    auto at = [](Vector2 p) { return std::to_string(int(p.x) - 960) + "," + std::to_string(int(p.y) - 540); };
    auto by = [](Vector2 p) {
        return std::to_string(int(std::round(p.x))) + "," + std::to_string(int(std::round(p.y)));
    };
    pad.AddDragPrepare([=](Vector2 p) { Note("press" + at(p)); });
    pad.AddDragDown([=](Vector2, Vector2 way) { Note("begin" + by(way)); });
    pad.AddDrag([=](Vector2, Vector2 moved, float time) {
        Note(by(moved) + "@" + std::to_string(int(time * 10 + 0.5f)));
    });
    pad.AddDragUp([=](Vector2, Vector2 way) { Note("end" + by(way)); });
    pad.AddPointUp([=](Vector2 p) { Note("up" + by(p)); });
    Finger({});
    Frames(1);
    EXPECT_EQ(Told(), "press0,0 0,0@1 0,0@2") << "a finger that rests is told, too";
    Finger({30, 0});
    // The beginning gets the direction as a unit vector, 1,0 for a move of 30, and the drag gets
    // the distance since the last frame.
    EXPECT_EQ(Told(), "begin1,0 30,0@3");
    Finger({10, 10}, true, 1);
    EXPECT_EQ(Told(), "press10,10 0,0@4") << "a second finger counts only where several are wanted";
    Finger({30, 0}, false);
    EXPECT_EQ(Told(), "up990,540 end0,0");
    Finger({10, 10}, false, 1);

    Finger({});
    Told();
    pad.sceneObject().SetActive(false);
    // Switched off, the pad ends the drag itself, in the opposite order to a lifted finger and
    // with a zero position.
    EXPECT_EQ(Told(), "end0,0 up0,0");
    Finger({}, false);
    pad.sceneObject().SetActive(true);
    World::Notify([](Component& one) { one.OnApplicationPause(true); });
    EXPECT_NE(Told().find("end0,0 up0,0"), std::string::npos) << "also with no finger down";
}

TEST_F(ControlsTest, ElementsKeepClearOfTheNotch) {
    Screen::SetSize(2400, 1080);
    Screen::SetSafeArea({120, 0, 2280, 1080});
    Frames(1);
    // At 2400 by 1080 the screen is wider than 16:9, so the height sets the scale and a unit is a
    // pixel; 120 of the width belong to the notch.
    EXPECT_EQ(canvas->GetComponent<Canvas>()->match, 1);
    auto& root = *RootCanvas::Instance;
    EXPECT_EQ(std::vector({root.Width, root.Height, root.SafeWidth}),
              std::vector({2400.0f, 1080.0f, 2280.0f}));
    auto& whole = Add<UIFitTools>("Whole", [](UIFitTools& one) {
        one.fitType = FitType::Fit_Both;
        static_cast<RectTransform&>(one.transform()).Fasten(Hold::Fill);
        static_cast<RectTransform&>(one.transform()).sizeDelta({});
    });
    auto& left = Add<UIFitTools_Pos_Dynamic>("Left", nullptr, {50, 0});
    struct {
        ScreenOrientation side;
        float low, high, left;
    } cases[] = {{ScreenOrientation::LandscapeLeft, 120, 0, 170},
                 {ScreenOrientation::LandscapeRight, 0, -120, 50},
                 {ScreenOrientation::Portrait, 0, -120, 50}};
    Frames(1);
    // The rows run in order on the same elements. The strip moves from the left edge to the right,
    // an offset of 120 turning into -120, and the element at 50 moves to 170 and back. Portrait
    // expects the same as the row before it.
    for (auto& one : cases) {
        EventCenter::Dispatch(Events::ScreenOrientationChange, one.side);
        auto& rect = static_cast<RectTransform&>(whole.transform());
        EXPECT_EQ(rect.offsetMin().x, one.low);
        EXPECT_EQ(rect.offsetMax().x, one.high);
        EXPECT_EQ(static_cast<RectTransform&>(left.transform()).anchoredPosition().x, one.left);
    }

    Screen::SetSize(2048, 1536);
    Frames(1);
    // Narrower than 16:9, now the width sets the scale: 2048 / 1920 is about 1.067, and 1536
    // divided by it gives 1440.
    EXPECT_EQ(std::vector({root.Width, root.Height, root.SafeWidth}),
              std::vector({1920.0f, 1440.0f, 1920.0f}));

    // A window that is higher than wide has no strip to keep clear of.
    Screen::SetSafeArea({});
    Screen::SetSize(720, 1440);
    Frames(1);
    EXPECT_EQ(root.SafeWidth, root.Width);
}

TEST_F(ControlsTest, TwoFingersMakeAPictureLarger) {
    auto& pinch = Add<TouchScale>("Map", [](TouchScale& one) {
        one.image = one.sceneObject().GetComponent<RectTransform>(), one.minScale = 0.9f;
    });
    auto scale = [&] { return pinch.image->localScale().x; };
    Finger({-100, 0});
    Finger({100, 0}, true, 1);
    Finger({150, 0}, true, 1);
    // The fingers go from 200 apart to 250 and the scale gains 0.05, or 0.001 a unit.
    EXPECT_FLOAT_EQ(scale(), 1.05f);
    Finger({-100, 0}, true, 1);
    // Closing 250 units would take away 0.25 and give 0.8, so minScale holds it at 0.9.
    EXPECT_FLOAT_EQ(scale(), 0.9f);
    pinch.ResetScale();
    EXPECT_FLOAT_EQ(scale(), 1);
}

TEST_F(ControlsTest, ALogicalInputClicksAButtonWhileItIsShown) {
    Callback<> pressed;
    // Keeps the action registered for the key, so the test can press by calling it; unregistering
    // must pass an equal callback.
    AboveUI::registerKey = [&](InputKeys key, bool down, const Callback<>& action) {
        if (key == InputKeys::JoystickA && down) pressed = action;
    };
    AboveUI::unRegisterKey = [&](InputKeys, bool, const Callback<>& action) {
        EXPECT_TRUE(pressed == action);
        pressed = nullptr;
    };
    auto& button = Add<UIBtnBase>("Go");
    auto bind = [&](BtnClickEvent& one) { one.key = InputKeys::JoystickA, one.uiBtn = button; };
    auto& binding = Add<BtnClickEvent>("Binding", bind, {300, 0});
    Frames(1);
    pressed();
    EXPECT_EQ(button.clickCount(), 1);
    auto& cover = Add<UIBtnBase>("Cover");
    Frames(1);
    pressed();
    EXPECT_EQ(button.clickCount(), 1) << "what another control covers isn't for a key either";
    World::Destroy(cover.sceneObject());
    binding.sceneObject().SetActive(false);
    EXPECT_FALSE(pressed);

    // Who closes a card in a hurry presses nothing below it.
    auto& below = Add<UIBtnBase>("Below");
    auto bindBelow = [&](BtnClickEvent& one) { one.key = InputKeys::JoystickA, one.uiBtn = below; };
    auto& other = Add<BtnClickEvent>("Other", bindBelow, {300, 0});
    Frames(1);
    // The cover has only just gone, so the first press is dropped; after another second the same
    // one counts.
    pressed();
    EXPECT_EQ(below.clickCount(), 0);
    Frames(10);
    pressed();
    EXPECT_EQ(below.clickCount(), 1);
    // Switched off while the test's hooks are still in place, so it unregisters with them;
    // afterwards they're replaced, as they refer to local variables.
    other.sceneObject().SetActive(false);
    AboveUI::registerKey = AboveUI::unRegisterKey = [](auto...) {};
}

TEST_F(ControlsTest, TheSecondPressOfAHurryPassesNoCard) {
    auto& world = Add<UIViewBase>("World");
    auto& thing = Add<UIBtnBase>("Thing");
    auto& next = Add<UIBtnBase>("Next");
    auto& take = Add<UIBtnBase>("Take");
    Frames(10);
    constexpr double longAgo = -1;
    // The wait is between pages: two presses in the world may follow at once, but a card's button
    // refuses a press that comes right after one in the world, or right after the card has come.
    KeyPress::InWorld(thing, world);
    KeyPress::InWorld(next, world);
    EXPECT_EQ(next.clickCount(), 1) << "who gathers herbs may be quick";
    // The second argument is the time at which the card came; -1 lies before the clock's start, so
    // only the previous press can be in the way.
    KeyPress::On(take, longAgo);
    EXPECT_EQ(take.clickCount(), 0) << "it was for the thing";
    Frames(10);
    KeyPress::On(take, Time::unscaledSinceStart());
    EXPECT_EQ(take.clickCount(), 0) << "its card has only just come";
    KeyPress::On(take, longAgo);
    EXPECT_EQ(take.clickCount(), 1);
    KeyPress::InWorld(thing, world);
    EXPECT_EQ(thing.clickCount(), 1) << "what lies below the card isn't meant";
    thing.atPress = true;
    KeyPress::InWorld(thing, world);
    EXPECT_EQ(thing.clickCount(), 2) << "a blow doesn't wait";
    Frames(10);
    // With the same page as the last press, its button counts as known, even though the time given
    // is the present.
    next.window = Ref<UIViewBase>(world);
    KeyPress::On(next, Time::unscaledSinceStart());
    EXPECT_EQ(next.clickCount(), 2) << "what comes again on the same page is known";
}

TEST_F(ControlsTest, ThePhonesKeyboardWritesIntoAField) {
    auto& phone = SDK::SDKManager::GetInstance().MyCommonSDK;
    phone = std::make_unique<SDK::CommonSDKBase>();
    auto& field = Add<PhoneInputField>("Code", [](PhoneInputField& one) {
        one.label = SceneObject::Create<RectTransform>("Text", &one.sceneObject()).AddComponent<Text>();
        one.hint = SceneObject::Create<RectTransform>("Hint", &one.sceneObject());
    });
    Tap();
    // The callbacks carry their state as text: True opens the keyboard, False closes it and ends
    // the input.
    phone->OnInputShowChangeCallBack("True");
    phone->OnInputValueChangeCallBack("LAMP2026");
    phone->OnInputShowChangeCallBack("False");
    EXPECT_EQ(field.label->text, "LAMP2026");
    EXPECT_FALSE(field.hint->activeSelf() || field.isFocused());
    phone = nullptr;
    Tap();  // a desktop has none: one types
    EXPECT_TRUE(field.isFocused());
}

TEST_F(ControlsTest, ALineInTheDarkStaysItsOwnTime) {
    auto& dark = Add<BlackMaskChange>("Dark", [](BlackMaskChange& one) {
        one.maskImage = one.sceneObject().GetComponent<Image>();
        one.text = SceneObject::Create<RectTransform>("Line", &one.sceneObject()).AddComponent<Text>();
    });
    dark.Black();
    // Each turn ends by showing a line that the next turn replaces after the given number of
    // frames, so 0 means no earlier line. The new line must be whole at 2.5 s and gone at 4.2 s,
    // counted from its own start; the fade of the old one mustn't touch it.
    for (int before : {0, 30, 38}) {  // tenths of a second: the last one comes while the one before it fades
        Frames(before);
        dark.ShowText("after " + std::to_string(before));
        Frames(25);
        EXPECT_EQ(dark.text->text, "after " + std::to_string(before));
        EXPECT_EQ(dark.text->color.a, 1);
        Frames(17);
        EXPECT_EQ(dark.text->text, "");
        dark.ShowText("the next one's predecessor");
    }
}
