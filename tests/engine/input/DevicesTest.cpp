/*
 * Plays the part of the system: fixture helpers push hand-made SDL events for mouse, keys and
 * fingers, Input::Update() takes them in, and the tests read back touches, keys, axes, pointer and
 * window calls. Pads are virtual SDL joysticks whose buttons and axes are set directly instead of
 * through pushed events. A pushed event shows only after the next Update, so the order is push,
 * update, check. Two plain tests, on keyboard layouts and on display rates, need neither the
 * fixture nor SDL's queue.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include <set>

#include "engine/input/Input.h"
#include "engine/input/Keyboard.h"
#include "engine/input/Window.h"
#include "engine/object/World.h"
#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"

using namespace Engine;

namespace {

// What the system tells of hands, as a window without a display gives it.
struct DevicesTest : testing::Test {
    void SetUp() override {
        // SDL picks its video driver while the subsystem starts, so the hint has to come first.
        // The dummy driver needs no display.
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
        ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_VIDEO), 0) << SDL_GetError();
        Input::Update();
        // The expected positions rest on this size: a mouse at y 100 reads as 500 - 100 = 400, a
        // finger at x 0.5 as 500.
        Screen::SetSize(1000, 500);
    }
    void TearDown() override {
        // Input and World are reached through static calls and outlive a test, so what one test
        // pressed or created has to go before the next.
        Input::Clear();
        SDL_Quit();
        World::Clear();
    }
    // x and y are counted from the top left, as SDL does. The type decides which member of the
    // event union is filled; for anything but motion it is the left button.
    static void Mouse(uint32_t type, int x, int y) {
        SDL_Event event{};
        event.type = type;
        if (type == SDL_MOUSEMOTION) {
            event.motion.x = x, event.motion.y = y;
            // The step is the same whatever x and y say, so a test can tell movement from
            // position. Input counts y upwards, so this reads as 7 and -3.
            event.motion.xrel = 7, event.motion.yrel = 3;
        } else {
            event.button.button = SDL_BUTTON_LEFT;
            event.button.x = x, event.button.y = y;
        }
        SDL_PushEvent(&event);
    }
    // Letter and place are given apart, so that a test can press a key of a layout where the two
    // disagree.
    static void Key(uint32_t type, SDL_Keycode letter, SDL_Scancode place) {
        SDL_Event event{};
        event.type = type;
        event.key.keysym.sym = letter;
        event.key.keysym.scancode = place;
        SDL_PushEvent(&event);
    }
    // x and y are fractions of the window from 0 to 1, with y counted downwards.
    static void Finger(uint32_t type, int64_t id, float x, float y) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = id;
        event.tfinger.x = x, event.tfinger.y = y;
        SDL_PushEvent(&event);
    }
};

// One growing string records which calls came, how often and in what order, so a single comparison
// checks all three.
struct Listener : Component {
    std::string heard;
    void OnApplicationPause(bool paused) override { heard += paused ? "pause " : "back "; }
    void OnApplicationFocus(bool focused) override { heard += focused ? "focus " : "blur "; }
};

}  // namespace

TEST_F(DevicesTest, TheMouseIsAFingerUnlessItIsHeld) {
    Mouse(SDL_MOUSEMOTION, 100, 100);
    Input::Update();
    EXPECT_TRUE(Input::touches().empty());
    EXPECT_EQ(Input::pointer().y, 400);  // counted from below
    // Press and motion fall into the same frame: there is still one touch, and it already stands
    // at the later place, 150.
    Mouse(SDL_MOUSEBUTTONDOWN, 100, 100);
    Mouse(SDL_MOUSEMOTION, 150, 100);
    Input::Update();
    ASSERT_EQ(Input::touches().size(), 1u);
    EXPECT_EQ(Input::touches()[0].position.x, 150);
    EXPECT_TRUE(Input::isDown("Mouse Left"));
    Mouse(SDL_MOUSEBUTTONUP, 150, 100);
    Input::Update();
    // An ended touch stays listed for the frame in which it ends.
    EXPECT_EQ(Input::touches()[0].phase, Touch::Phase::Ended);

    Input::HoldMouse(true);
    Mouse(SDL_MOUSEBUTTONDOWN, 150, 100);
    Mouse(SDL_MOUSEMOTION, 150, 100);
    Input::Update();
    EXPECT_TRUE(Input::touches().empty());
    EXPECT_EQ(Input::mouseMoved().x, 7);
    EXPECT_EQ(Input::mouseMoved().y, -3);
    Input::HoldMouse(false);
    // Half of the width of 1000, not the 150 of the last event.
    EXPECT_EQ(Input::pointer().x, 500) << "it comes back where one looks";
    // The button went down while the mouse was held and no release was pushed, so this motion must
    // not turn the old press into a touch.
    Mouse(SDL_MOUSEMOTION, 160, 100);  // still pressed since it was held
    Input::Update();
    EXPECT_TRUE(Input::touches().empty());

    Input::HoldMouse(true);
    // A place set while the mouse is held outlasts the motion to 150 that follows, and takes the
    // place of the middle on release.
    Input::Point({300, 200});
    Mouse(SDL_MOUSEMOTION, 150, 100);
    Input::Update();
    // This is queued before the release but taken in after it. Its step of 7 has to be swallowed,
    // or the view would jump.
    Mouse(SDL_MOUSEMOTION, 300, 300);  // as the system tells of its way back
    Input::HoldMouse(false);
    EXPECT_EQ(Input::pointer().x, 300) << "or where it was put meanwhile";
    Input::Update();
    EXPECT_EQ(Input::mouseMoved().x, 0) << "no hand moved it";
}

TEST_F(DevicesTest, APadThatIsPulledOutTakesNothingElseAlong) {
    // Six axes, 15 buttons and no hats. A negative index means failure.
    int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, 6, 15, 0);
    ASSERT_GE(index, 0) << SDL_GetError();
    Input::Update();
    Mouse(SDL_MOUSEBUTTONDOWN, 100, 100);
    Input::Update();
    // The mouse button is still down here. "Pad Gone" goes down for one frame only, and the touch
    // must live on until its own button comes up.
    SDL_JoystickDetachVirtual(index);
    Input::Update();
    EXPECT_TRUE(Input::wentDown("Pad Gone"));
    Mouse(SDL_MOUSEBUTTONUP, 100, 100);
    Input::Update();
    EXPECT_FALSE(Input::wentDown("Pad Gone"));
    ASSERT_EQ(Input::touches().size(), 1u);
    EXPECT_EQ(Input::touches()[0].phase, Touch::Phase::Ended);
}

// A pad as the system sees it.
struct Pad {
    // Members are initialised in the order they are declared, and each of these needs the one
    // before it.
    int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, 6, 15, 0);
    SDL_Joystick* stick = SDL_JoystickOpen(index);
    SDL_JoystickID id = SDL_JoystickInstanceID(stick);

    void Button(int button, bool down) { SDL_JoystickSetVirtualButton(stick, button, down); }
    // The value runs from -1 to 1 and is scaled to SDL's 16 bits: 1 becomes 32767, 0.1 becomes
    // 3276.
    void Push(int axis, float value) { SDL_JoystickSetVirtualAxis(stick, axis, Sint16(value * 32767)); }
    void PullOut() {
        SDL_JoystickClose(stick);
        // Device indices move up when another pad goes: the second pad's 1 becomes 0 once the
        // first is out. The instance id stays, so the pad is looked up by it.
        for (int i = 0; i < SDL_NumJoysticks(); i++)
            if (SDL_JoystickGetDeviceInstanceID(i) == id) SDL_JoystickDetachVirtual(i);
    }
};

TEST_F(DevicesTest, EveryPadPlaysWheneverItComes) {
    Pad first;
    Input::Update();
    Pad second;  // while the first one is in use
    Input::Update();
    first.Button(SDL_CONTROLLER_BUTTON_A, true);
    second.Push(SDL_CONTROLLER_AXIS_LEFTX, 1);
    second.Push(SDL_CONTROLLER_AXIS_LEFTY, 0.1f);
    second.Push(SDL_CONTROLLER_AXIS_TRIGGERRIGHT, 1);
    Input::Update();
    // The pads share one set of names: A comes from the first, RT from the second, whose trigger
    // is an axis but counts as a button when pulled.
    EXPECT_TRUE(Input::wentDown("Pad A") && Input::wentDown("Pad RT"));
    EXPECT_EQ(Input::Axis("LSH"), 1);
    EXPECT_EQ(Input::Axis("LSV"), 0) << "no stick rests exactly in its middle";
    first.PullOut();
    Input::Update();
    EXPECT_FALSE(Input::isDown("Pad A"));
    EXPECT_EQ(Input::Axis("LSH"), 1) << "the other one goes on";
    second.PullOut();
    Input::Update();
    EXPECT_EQ(Input::Axis("LSH"), 0);
}

TEST_F(DevicesTest, TheGyroscopeOfThePadInUseCounts) {
    // Pushes one reading, with the rate about the y axis in data[1], and updates at once.
    auto turn = [](const Pad& pad, float rate) {
        SDL_Event event{};
        event.type = SDL_CONTROLLERSENSORUPDATE;
        event.csensor.which = pad.id;
        event.csensor.sensor = SDL_SENSOR_GYRO;
        event.csensor.data[1] = rate;
        SDL_PushEvent(&event);
        Input::Update();
    };
    Device::gyroscopeEnabled(true);
    Pad first, second;
    Input::Update();
    EXPECT_FALSE(Device::hasGyroscope());
    // The second pad hasn't been used yet, so its reading neither counts nor is kept: it is still
    // missing after the button press below.
    turn(second, 5);
    EXPECT_FALSE(Device::hasGyroscope()) << "it lies on the table";
    turn(first, 1);
    EXPECT_EQ(Device::gyroscopeRate().y, 1);
    second.Button(SDL_CONTROLLER_BUTTON_A, true), Input::Update();
    EXPECT_FALSE(Device::hasGyroscope()) << "this one hasn't told of any";
    // The first pad speaks last, yet the 5 of the second stands, as its button made it the one in
    // use.
    turn(second, 5), turn(first, 1);
    EXPECT_EQ(Device::gyroscopeRate().y, 5);
    // The first pad's earlier readings don't step in for the one that left.
    second.PullOut(), Input::Update();
    EXPECT_FALSE(Device::hasGyroscope());
    first.PullOut();
    Device::gyroscopeEnabled(false);
}

TEST_F(DevicesTest, TheHandsKeysKeepTheirPlacesAndOthersTheirLetters) {
    constexpr SDL_Keycode tse = 0x446;  // Russian
    Key(SDL_KEYDOWN, tse, SDL_SCANCODE_W);
    Key(SDL_KEYDOWN, SDLK_q, SDL_SCANCODE_A);  // French, as the next one
    // Q at the place of A reads as "A", as that place belongs to the hand. M is no such key and
    // goes by its letter, though it lies where the semicolon usually is.
    Key(SDL_KEYDOWN, SDLK_m, SDL_SCANCODE_SEMICOLON);
    Key(SDL_KEYDOWN, SDLK_LSHIFT, SDL_SCANCODE_LSHIFT);
    Input::Update();
    for (auto name : {"W", "A", "M", "Left Shift"}) EXPECT_TRUE(Input::isDown(name)) << name;
    EXPECT_FALSE(Input::isDown("Q"));
    Key(SDL_KEYUP, tse, SDL_SCANCODE_W);
    Input::Update();
    EXPECT_FALSE(Input::isDown("W"));
}

// All letters of keyboards, place by place.
TEST(KeyboardTest, EachKeyMeansOneThingAndSaysWhich) {
    // The strings run in parallel: the position in this one names a place, the same position in a
    // layout gives what is printed there. All must therefore have the same length, 33.
    const std::string usual = "qwertyuiop[]asdfghjkl;'zxcvbnm,./";
    for (std::string layout : {usual.c_str(),
                               "azertyuiop^$qsdfghjklm*wxcvbn,;:!",     // French
                               "qwertzuiop[+asdfghjkl;'yxcvbnm,.-",     // German
                               "',.pyfgcrl/=aoeuidhtns-;qjkxbmwvz",     // Dvorak
                               "qwfpgjluy;[]arstdhneio'zxcvbkm,./",     // Colemak
                               "b#po$!vdljzwauie,ctsrnm%yx.k'qghf"}) {  // Bépo
        // Finds the place in the usual row and returns the layout's sign there, in upper case: on
        // the French one "Q" is at 0 and gives "A". The place must occur in the usual row.
        auto print = [&](const std::string& place) {
            size_t at = usual.find(char(std::tolower(place[0])));
            return std::string(1, char(std::toupper(layout[at])));
        };
        std::set<std::string> names;
        for (char letter : usual) {
            std::string place(1, char(std::toupper(letter)));
            std::string name = Keyboard::NameOf(place, print(place), print);
            // insert() reports false when the name is already taken, that is, when two places
            // would answer to the same key.
            EXPECT_TRUE(names.insert(name).second) << layout << ": another key is " << name;
            // The way back: from the key's name to the sign a player finds on it.
            EXPECT_EQ(Keyboard::PrintedOn(name, print), print(place)) << layout << ": " << name;
            bool isOfHand = std::string("WASDQRFC").find(place) != std::string::npos;
            EXPECT_TRUE(name == place || !isOfHand) << layout << ": " << place << " is " << name;
        }
        // These names have to turn up somewhere on all the layouts, wherever their keys lie.
        for (std::string key : {"B", "M", "T", "G", "J", "L", "P"})
            EXPECT_TRUE(names.contains(key)) << layout;
    }
}

TEST_F(DevicesTest, NothingStaysPressedWhenAnotherWindowComesToTheFront) {
    Key(SDL_KEYDOWN, SDLK_w, SDL_SCANCODE_W);
    Mouse(SDL_MOUSEBUTTONDOWN, 100, 100);
    Input::Update();
    ASSERT_TRUE(Input::isDown("W") && Input::isDown("Mouse Left"));
    SDL_Event away{};
    away.type = SDL_WINDOWEVENT;
    away.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    // No key-up or button-up is pushed; the lost focus alone has to release both and end the
    // touch.
    SDL_PushEvent(&away);
    Input::Update();
    EXPECT_TRUE(Input::wentUp("W") && Input::wentUp("Mouse Left"));
    ASSERT_EQ(Input::touches().size(), 1u);
    EXPECT_EQ(Input::touches()[0].phase, Touch::Phase::Ended);

    Input::HoldMouse(true);
    Mouse(SDL_MOUSEMOTION, 100, 100);  // on its way across
    Input::Update();
    // The event carried a step of 7, which is dropped while the window is away.
    EXPECT_EQ(Input::mouseMoved().x, 0);
}

TEST_F(DevicesTest, FingersOnTheScreenKeepTheirNumbers) {
    // The system's ids can be far larger than an int; Input hands out small numbers from 1
    // instead.
    Finger(SDL_FINGERDOWN, 1234567890123, 0.5f, 0.2f);
    Finger(SDL_FINGERDOWN, 42, 0.1f, 0.1f);
    Input::Update();
    ASSERT_EQ(Input::touches().size(), 2u);
    EXPECT_EQ(Input::touches()[0].finger, 1);
    EXPECT_EQ(Input::touches()[0].position.x, 500);
    EXPECT_EQ(Input::touches()[0].position.y, 400);
    EXPECT_EQ(Input::touches()[1].finger, 2);
    Finger(SDL_FINGERUP, 1234567890123, 0.5f, 0.2f);
    // The first update shows the finger as ended, the second drops it, which frees number 1 for
    // the next finger.
    Input::Update();
    Input::Update();
    Finger(SDL_FINGERDOWN, 77, 0.3f, 0.3f);
    Input::Update();
    // The finger that stayed keeps number 2 and moves to the front; the new one comes last, though
    // its number is lower.
    EXPECT_EQ(Input::touches()[0].finger, 2);
    EXPECT_EQ(Input::touches()[1].finger, 1);
}

TEST_F(DevicesTest, TheGameHearsOfItsWindow) {
    auto& listener = SceneObject::Create("Listener").AddComponent<Listener>();
    // All of these are taken in by one Update, and still none may be skipped or swapped. The size
    // change adds no word to what is heard.
    for (int what : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_RESTORED,
                     SDL_WINDOWEVENT_FOCUS_GAINED, SDL_WINDOWEVENT_SIZE_CHANGED}) {
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT;
        event.window.event = uint8_t(what);
        event.window.data1 = 640, event.window.data2 = 360;
        SDL_PushEvent(&event);
    }
    SDL_Event quit{};
    quit.type = SDL_QUIT;
    SDL_PushEvent(&quit);
    Input::Update();
    EXPECT_EQ(listener.heard, "blur pause back focus ");
    EXPECT_EQ(Screen::width(), 640);
    EXPECT_TRUE(Input::quitRequested());
}

TEST(WindowTest, EachPictureStandsEquallyLong) {
    // Neither plain rounding nor cutting off: 119 / 60 is 1.98 and gives 2, but 165 / 60 is 2.75
    // and also gives 2, and 90 gives 1. An unknown rate of 0 must still give 1.
    for (auto [display, refreshes] :
         {std::pair{0, 1}, {59, 1}, {60, 1}, {90, 1}, {119, 2}, {120, 2}, {144, 2}, {165, 2}, {240, 4}})
        EXPECT_EQ(RefreshesEach(display, 60), refreshes) << display << " Hz";
}
