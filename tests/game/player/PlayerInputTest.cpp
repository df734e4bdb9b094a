/*
 * Plays the battle through simulated keys, pad and fingers, and checks what the player, the camera
 * and the screens make of it. SetUp starts the input and waits for the battle's HUD; after that a
 * test changes the state of Input and lets frames pass with Wait or Stage::Frame, since nothing is
 * answered before a frame has run. Keys and axes keep their state until they are set again, so
 * whatever a test holds goes on acting through its later steps. The tests go from walking and
 * looking over single deeds to menus, pointer and keys pressed together.
 */
#include <set>

#include "PlayerTest.h"
#include "engine/input/Input.h"
#include "engine/platform/Screen.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Pointer.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/FontSetting.h"
#include "game/player/cameras/GameCameraCtrl.h"
#include "game/screens/BattleSettingUI.h"
#include "game/screens/PlayerInputCtrl.h"
#include "game/screens/battle/GameUI.h"

namespace {

struct PlayerInputTest : PlayerTest {
    void SetUp() override {
        PlayerTest::SetUp();
        World::FindComponent<PlayerInputCtrl>()->InitInput();
        Wait(0.1f);
        // Tests dereference the HUD without asking, so it has to be up before they begin.
        ASSERT_TRUE(PlayerInputCtrl::GameUIActive());
    }
    // Brings the angle into the range from -180 to 180, so that a small turn to the left reads as
    // -10 and not as 350.
    static float Heading() { return std::remainder(Me().transform().eulerAngles().y, 360.0f); }
    // How far it comes ahead, and to the right, in this time.
    static Vector2 Way(float seconds) {
        Vector3 from = Me().transform().position();
        Wait(seconds);
        Vector3 gone = Me().transform().position() - from;
        // The world's z becomes y here: y is the way ahead and x the way to the right, which is
        // true while the player looks along z.
        return {gone.x, gone.z};
    }
    static void Hold(const std::string& key, bool down = true) { Input::SetKey(key, down); }
    // Down for one frame and up for one, so a press takes a thirtieth of a second, and two presses
    // in a row are seen as two.
    static void Press(const std::string& key) {
        Hold(key), Wait(1 / 60.0f);
        Hold(key, false), Wait(1 / 60.0f);
    }
};

}  // namespace

TEST_F(PlayerInputTest, KeysWalkAndRunFromTheirFirstFrame) {
    Hold("W");
    // One single frame after the key went down there must already be some way made.
    EXPECT_GT(Way(1 / 60.0f).y, 0);
    Vector2 walked = Way(0.5f);
    EXPECT_FALSE(Me().IsRun);
    Hold("Left Shift");
    Wait(0.1f);
    EXPECT_TRUE(Me().IsRun);
    // Running has to bring at least a fifth more than walking did in the same half second.
    EXPECT_GT(Way(0.5f).y, walked.y * 1.2f);
    Hold("D");
    Wait(0.2f);
    Vector2 aslant = Way(0.3f);
    EXPECT_TRUE(Me().IsRun);
    // Equal parts ahead and to the right mean 45 degrees. The margin is a fifth: with 1 ahead,
    // anything from 0.8 to 1.2 to the right will do.
    EXPECT_NEAR(aslant.x, aslant.y, 0.2f * aslant.y) << "halfway to the right, running too";
    Hold("Left Shift", false), Hold("W", false), Hold("D", false);
    Wait(0.5f);
    EXPECT_FALSE(Me().IsRun);
    EXPECT_LT(Way(0.2f).Length(), 0.01f);

    // Backwards there is no running, even with Shift held. Shift stays down when S gives way to W,
    // so the run must begin without a second press of it.
    Hold("Left Shift"), Hold("S"), Wait(0.3f);
    EXPECT_FALSE(Me().IsRun);
    Hold("S", false), Hold("W"), Wait(0.3f);
    EXPECT_TRUE(Me().IsRun) << "who turns round runs as soon as it can";
}

TEST_F(PlayerInputTest, APadWalksLooksAndTaps) {
    // On the pad a tap is enough: the button is up again long before IsRun is asked, and the run
    // lasts until the stick returns to 0.
    Input::SetAxis("LSV", 0.8f);
    Press("Pad LSD");
    Wait(0.3f);
    EXPECT_TRUE(Me().IsRun) << "until the stick rests";
    Input::SetAxis("LSV", 0), Wait(0.1f);
    EXPECT_FALSE(Me().IsRun);
    Input::SetAxis("RSH", 1), Wait(0.5f);
    float turned = Heading();
    EXPECT_GT(turned, 40);
    // The upper bound also keeps the comparisons below honest, as Heading jumps from 180 to -180.
    EXPECT_LT(turned, 180);
    Input::SetAxis("RSH", 0), Wait(0.5f);
    EXPECT_NEAR(Heading(), turned, 5);

    // A fresh tuning whose curve rises no higher than 0.2. The same push for the same time must
    // then turn less than half as far as before.
    Me().argConfig = New<PlayerArgConfig>();
    Me().argConfig->rotateCurve = Curve::Linear(0, 0, 1, 0.2f);
    float before = Heading();
    Input::SetAxis("RSH", 1), Wait(0.5f);
    EXPECT_LT(Heading() - before, turned / 2) << "its tuning says how fast";
    Input::SetAxis("RSH", 0), Wait(0.5f);
    Press("Pad RSD");
    EXPECT_TRUE(Me().isSquat);
    // Between the two buttons lies a single frame of release, so the dodge is asked for right
    // after standing up and must not be swallowed.
    Press("Pad RSD"), Press("Pad X");
    EXPECT_TRUE(Me().ContainStation(Station::Dodge)) << "one press right after the other";
    EXPECT_FALSE(Me().isSquat);
}

// The frame after a press shows its answer, however long a frame is.
TEST_F(PlayerInputTest, EachHandIsAnsweredAtOnce) {
    auto& hud = *PlayerInputCtrl::GameUIActive();
    // One deed and the ways to ask for it: a key, a pad button, or a finger on the control. isDone
    // is asked after just one frame.
    struct Deed {
        const char *key, *pad;
        Ref<Component> control;
        std::function<bool()> isDone;
    };
    // The inner function takes the flag by value, because it is called long after the outer one
    // has returned.
    auto has = [](Station flag) { return [flag] { return Me().ContainStation(flag); }; };
    std::vector<Deed> deeds{{"Mouse Left", "Pad RT", hud.attackBtn,
                             [] {
                                 // Looks at the next state as well, for one frame after the press
                                 // the arm may still be blending into the wind-up.
                                 auto& arm = *Me().currentWeapon->animator;
                                 return arm.currentState().IsName("WindUp") ||
                                        arm.nextState().IsName("WindUp");
                             }},
                            {"Space", "Pad X", hud.dodgeBtn, has(Station::Dodge)},
                            {"C", "Pad RSD", hud.crouchBtn, [] { return Me().isSquat; }},
                            {"Q", "Pad LB", hud.changeBtn, has(Station::WeaponChanging)},
                            {"R", "Pad LT", hud.pillBtn, has(Station::UsePill)}};
    // A frame lasts 67 ms at 15 and 5 ms at 200, so an answer that needs a certain time or a
    // second frame would show in one of them.
    for (float rate : {15, 200})
        for (std::string by : {"key", "pad", "thumb"})
            for (auto& deed : deeds) {
                Vector2 place = Canvases::CenterOf(deed.control->sceneObject());
                auto press = [&](bool down) {
                    by == "thumb" ? Input::SetFinger(1, place, down)
                                  : Hold(by == "key" ? deed.key : deed.pad, down);
                    Stage::Frame(1 / rate);
                };
                if (by == "thumb") press(true), press(false), Wait(3);  // the controls come for the thumbs
                // Crouching is a toggle, so each round has to begin upright, or the key would make
                // him stand and isSquat would be false.
                if (Me().isSquat) Me().StandOrSquat();
                // A pill is taken only by someone who is hurt and has one left, so both are
                // provided before each deed.
                Me().ChangeHp(-10), Me().pillCount = 2, Wait(0.1f);
                // The place is taken again, since the controls may have moved when they came for
                // the thumbs. The press function sees the new value because it captures by
                // reference.
                place = Canvases::CenterOf(deed.control->sceneObject());
                press(true);
                EXPECT_TRUE(deed.isDone()) << deed.key << " by " << by << " at " << rate << " frames";
                press(false);
                // Lets the deed run out, so that it doesn't block the next one.
                Wait(3);
                if (Me().isSquat) Me().StandOrSquat();
                Wait(0.5f);
            }
}

TEST_F(PlayerInputTest, AKeyThatDoesNothingSaysWhy) {
    auto& answer = *PlayerInputCtrl::GameUIActive()->answer;
    // Hides the answer before pressing, so that one left from the press before can't count. Gives
    // the text key of what is shown, or an empty string if the press brought no answer.
    auto said = [&](const std::string& key) {
        answer.sceneObject().SetActive(false);
        Press(key);
        return answer.sceneObject().activeSelf() ? answer.sceneObject().GetComponentInChildren<Label>()->Key
                                                 : "";
    };
    EXPECT_EQ(said("R"), "3257") << "not hurt";
    EXPECT_EQ(said("F"), "3250") << "nothing there";
    EXPECT_EQ(said("T"), "3260") << "no artifact";
    EXPECT_EQ(said("C"), "");
    Me().ChangeHp(-10), Wait(0.1f);
    EXPECT_EQ(said("R"), "");
    EXPECT_TRUE(Me().ContainStation(Station::UsePill));
    // The wait lets the first pill be finished. He is then hurt again, so that the empty gourd is
    // the reason for the refusal and not his full health.
    Wait(3), Me().ChangeHp(-10), Me().pillCount = 0, Wait(0.1f);
    EXPECT_EQ(said("R"), "3256") << "the gourd is empty";
    PropEntity::GetEntity(20032)->GetReward(1, RewardFlag::NoAudio), Wait(0.1f);
    EXPECT_EQ(said("R"), "3274") << "and a restoring pill in the bag";
    Me().AddStation(Station::Story), Wait(0.1f);
    EXPECT_EQ(said("F"), "") << "a scene has the player";
}

TEST_F(PlayerInputTest, HeldKeysOutlastScenesAndQuestions) {
    Hold("W"), Input::SetAxis("RSH", 0.5f), Wait(0.3f);
    // W and the stick stay as they are through the whole scene. He must stand still during it and
    // go on walking and turning afterwards without a new press.
    Me().AddStation(Station::Story), Wait(0.3f);  // takes the controls away
    float heading = Heading();
    EXPECT_LT(Way(0.2f).Length(), 0.01f);
    Me().RemoveStation(Station::Story), Wait(0.2f);
    EXPECT_GT(Way(0.2f).Length(), 0.1f);
    EXPECT_GT(Heading(), heading + 1);
    // The stick is let go, but W stays held for the second half, where a question takes the place
    // of the scene.
    Input::SetAxis("RSH", 0);

    CommonPopup::Popup("", "?");
    Wait(0.3f);
    // A press during the question must be neither acted on now nor kept for later.
    Press("C");
    EXPECT_FALSE(Me().isSquat);
    EXPECT_LT(Way(0.2f).Length(), 0.01f);
    CommonPopup::Close(), Wait(0.2f);
    EXPECT_GT(Way(0.2f).Length(), 0.1f);
}

TEST_F(PlayerInputTest, OneKeyOpensTheSettingsAndClosesThem) {
    // The same key three times: it opens the settings, closes them and opens them again. The third
    // time shows that closing left nothing behind that blocks it.
    for (std::string screen : {"BattleSettingUI", "GameUI", "BattleSettingUI"}) {
        Press("P"), Wait(0.5f);
        EXPECT_EQ(UIController::currentUI()->m_winName, screen);
        EXPECT_EQ(TimeHelper::isPause(), screen != "GameUI") << "the fight waits meanwhile";
    }
    BattleScreen::AskToLeave();
    Press("P");
    EXPECT_TRUE(CommonPopup::isPopup) << "it answers no question";
}

TEST_F(PlayerInputTest, TheBattleWaitsForThePadThatPlaysIt) {
    // The loss of the pad is simulated as a press of a key with this name.
    auto pullOut = [] { Press("Pad Gone"), Wait(0.5f); };
    Press("C"), pullOut();
    EXPECT_EQ(Top(), "GameUI") << "who has keys in hand plays on";
    for (std::string when : {"in the battle", "in the settings"}) {
        // A button of the pad makes it the device in use, which C had made the keyboard. In the
        // second round the settings are open already and must stay on top, not be closed.
        Press("Pad LB"), pullOut();
        EXPECT_EQ(Top(), "BattleSettingUI") << when;
    }
}

TEST_F(PlayerInputTest, WhoIsDyingOpensNothing) {
    Me().OnHurt(1, 0);
    // No time passes between the hit and the key, so the refusal has to hold from the very next
    // frame.
    Press("P"), Wait(0.5f);
    EXPECT_EQ(Top(), "GameUI") << "no key would lead back";
}

TEST_F(PlayerInputTest, TheEyesAreWhereTheBodyHasCome) {
    auto& eyes = Me().cameraCtrl->evCamera->transform();
    Vector3 rest = eyes.localPosition();
    // Walking and turning at once, as either could leave the camera a frame behind the point it
    // follows. That is why the distance is measured after each frame and not just at the end.
    Hold("W"), Input::SetAxis("RSH", 1);
    for (int frame = 0; frame < 20; frame++) {
        Wait(1 / 60.0f);
        EXPECT_LT((eyes.position() - Me().cameraFllowTrans->position()).Length(), 0.001f);
    }
    Me().cameraCtrl->ShakeCamera(0.2f, 0.05f);
    // If this one were taken while the first still runs, the eyes would go far beyond the 0.051
    // allowed below.
    Me().cameraCtrl->ShakeCamera(9, 9);  // one at a time
    float furthest = 0;
    // Twenty frames are a third of a second, longer than the shake of 0.2, so that by the end the
    // eyes must be back exactly where they rested.
    for (int frame = 0; frame < 20; frame++) {
        Wait(1 / 60.0f);
        furthest = std::max(furthest, (eyes.localPosition() - rest).Length());
    }
    EXPECT_GT(furthest, 0.01f);
    EXPECT_LE(furthest, 0.051f);
    EXPECT_EQ((eyes.localPosition() - rest).Length(), 0);
}

TEST_F(PlayerInputTest, ControlsStandWhereTheHandsAre) {
    auto& hud = *PlayerInputCtrl::GameUIActive();
    auto stick = hud.leftJoyStick->sceneObject().GetComponent<CanvasGroup>();
    auto& dodge = static_cast<RectTransform&>(hud.dodgeBtn->transform());
    auto& cap = dodge.Find("Key")->sceneObject();
    auto label = cap.GetComponentInChildren<Text>(true);
    UILocation("GameUI", "dodgeBtn", "").Set({100, -50}, 1.25f, 0.5f);  // by who plays with his thumbs

    // The place of the button while keys are in use, noted to check at the end that it returns
    // there.
    Vector2 forKeys = dodge.anchoredPosition();
    EXPECT_EQ(stick->alpha, 0);
    EXPECT_EQ(label->text, "Space");
    Press("Pad X"), Wait(0.5f);
    EXPECT_EQ(label->text, "X");

    Vector2 place{float(Screen::width()) * 0.6f, float(Screen::height()) * 0.6f};
    // A finger anywhere brings the controls for thumbs: the stick shows, the key's cap goes, and
    // the button takes the place and size that were set for it above.
    Input::SetFinger(1, place, true), Wait(0.1f);
    EXPECT_EQ(stick->alpha, 1);
    EXPECT_FALSE(cap.activeSelf());
    EXPECT_NEAR(dodge.localPosition().x, 100, 0.1f);
    EXPECT_FLOAT_EQ(dodge.localScale().x, 1.25f);
    // Lifting the finger changes nothing; the layout stays until another device is used.
    Input::SetFinger(1, place, false), Wait(0.1f);
    EXPECT_EQ(stick->alpha, 1);

    Press("C");
    EXPECT_TRUE(Me().isSquat) << "the first key acts, too";
    EXPECT_EQ(stick->alpha, 0);
    EXPECT_EQ(label->text, "Space");
    // Hiding and showing the button must not bring back the place set for thumbs while keys are in
    // use.
    hud.dodgeBtn->OnActive(false), hud.dodgeBtn->OnActive(true), Wait(0.1f);
    EXPECT_LT((dodge.anchoredPosition() - forKeys).Length(), 0.1f);
}

TEST_F(PlayerInputTest, APadPointsWhereAScreenLiesOverTheWorld) {
    // The stick is pushed before the menu opens and stays so. It has to come to rest once before
    // it may move the pointer, or whoever opens the menu while walking would see the pointer run
    // off.
    Input::SetAxis("LSV", 1), Wait(0.1f);
    Press("Pad Menu"), Wait(0.2f);
    Vector2 middle = Input::pointer();
    Wait(0.3f);
    EXPECT_EQ(Input::pointer().y, middle.y) << "who still walks points at nothing";
    Input::SetAxis("LSV", 0), Wait(0.1f);
    auto& slider = *UIController::currentUI()->viewBase().As<BattleSettingUI>()->musicSlider;
    Vector2 goal = Canvases::CenterOf(slider.sceneObject());
    // Steers at half a push towards the slider, with the direction worked out anew each frame. It
    // stops within 10 of the goal, or after 300 frames, which are five seconds, so that a pointer
    // that doesn't move can't hang the test.
    for (int frame = 0; frame < 300 && (goal - Input::pointer()).Length() > 10; frame++) {
        Vector2 way = (goal - Input::pointer()).Normalized() * 0.5f;
        Input::SetAxis("LSH", way.x), Input::SetAxis("LSV", way.y), Wait(1 / 60.0f);
    }
    Input::SetAxis("LSH", 0), Input::SetAxis("LSV", 0), Wait(0.1f);
    Press("Pad A");
    // A press on the middle of the slider sets it to about a half, which shows that the pointer
    // really lay on it.
    EXPECT_NEAR(slider.value(), 0.5f, 0.1f);

    Vector2 before = Input::pointer();
    // The cross doesn't glide as the stick does but goes straight to the next control, hence the
    // narrow bound of 2.
    Input::SetAxis("DPadV", -1), Wait(0.2f);
    Input::SetAxis("DPadV", 0), Wait(0.1f);
    auto& below = *UIController::currentUI()->viewBase().As<BattleSettingUI>()->volumeSlider;
    EXPECT_LT((Canvases::CenterOf(below.sceneObject()) - Input::pointer()).Length(), 2)
        << "the cross steps down from " << before.x << " " << before.y;
    Press("Pad B"), Wait(0.5f);
    EXPECT_EQ(Top(), "GameUI");
}

// A page that is pulled, as a map is.
struct Sheet : Component, IDrag {
    Vector2 pulled;
    // Adds up all the steps, so that the test can judge the whole pull and not the last frame of
    // it.
    void OnDrag(PointerEvent& event) override { pulled += event.delta; }
};

TEST_F(PlayerInputTest, APadsOtherStickPullsTheMiddleAndLeavesThePointer) {
    Press("Pad Menu"), Wait(0.5f);
    // The sheet is put on the screen's own object, so that a drag begun in the middle finds it.
    auto& sheet = UIController::currentUI()->viewBase()->sceneObject().AddComponent<Sheet>();
    // The left stick is moved and let go before the pointer is noted, so that its share isn't
    // blamed on the right one.
    Input::SetAxis("LSV", -0.1f), Wait(0.1f);
    Input::SetAxis("LSV", 0), Wait(0.1f);
    Vector2 pointer = Input::pointer();
    Input::SetAxis("RSV", 1), Wait(0.3f);
    Input::SetAxis("RSV", 0), Wait(0.1f);
    // Pushing the stick up pulls the page down, so the sum is negative.
    EXPECT_LT(sheet.pulled.y, -20);
    Press("Pad A");
    EXPECT_LT((Input::pointer() - pointer).Length(), 1) << "it presses there, and chooses nothing else";
}

TEST_F(PlayerInputTest, ArrowKeysChooseWhatEnterPresses) {
    // Puts the pointer into the corner, away from the controls, so that the arrows have to find
    // their way from there.
    Press("P"), Wait(1), Input::Point({2, 2});
    auto& settings = *UIController::currentUI()->viewBase().As<BattleSettingUI>();
    // Presses each key in turn up to 8 times and stops as soon as the pointer is within 2 of the
    // control's middle. With Up and Down that is 16 presses at most. Gives whether it got there.
    auto choose = [](const Component& control, std::vector<std::string> keys) {
        Vector2 goal = Canvases::CenterOf(control.sceneObject());
        auto isThere = [&] { return (goal - Input::pointer()).Length() <= 2; };
        for (auto& key : keys)
            for (int step = 0; step < 8 && !isThere(); step++) Press(key);
        return isThere();
    };
    ASSERT_TRUE(choose(*settings.musicSlider, {"Up", "Down"}));
    float before = settings.musicSlider->value();
    // Goes towards the side with more room, so that the step of 0.05 isn't cut off at an end: from
    // 1 it goes left to 0.95, from 0 right to 0.05.
    Press(before > 0.5f ? "Left" : "Right");
    EXPECT_NEAR(std::abs(settings.musicSlider->value() - before), 0.05f, 0.001f);

    ASSERT_TRUE(choose(*settings.exitBtn, {"Down", "Left", "Down"}));
    Press("Return"), Wait(0.5f);
    ASSERT_TRUE(CommonPopup::isPopup);
    // Nothing was chosen in between, so this Return gives the answer that was marked from the
    // start. The question closes and the settings are still there, so he hasn't left.
    Press("Return"), Wait(0.5f);
    EXPECT_FALSE(CommonPopup::isPopup);
    EXPECT_EQ(Top(), "BattleSettingUI") << "a question begins with its refusal";

    CommonPopup::Ask("911"), Wait(0.5f);
    // Takes the pointer off the answer, so that Return must work without it lying there.
    Input::Point({2, 2}), Wait(0.1f);
    ASSERT_TRUE(CommonPopup::isPopup);
    Press("Return"), Wait(0.5f);
    EXPECT_FALSE(CommonPopup::isPopup) << "a single answer needs no choosing";
}

// Two keys that hands press together, in the same frame or one apart, either first: both do what they mean.
TEST_F(PlayerInputTest, KeysPressedTogetherBothDoWhatTheyMean) {
    // Static, so that the functions in the table can read them without capturing. They outlive a
    // single run, and press sets them anew each time.
    static Vector3 from;
    static Ref<Weapon> held;
    static bool dodged, struck;
    struct Key {
        std::string name;
        std::function<bool()> isDone;  // two seconds later
    };
    // Measures the way along one direction, so that in a pair each key is judged by its own share:
    // W with D must bring 0.15 ahead and 0.15 to the right. If he dodged, 1.8 is asked for, which
    // walking a quarter of a second wouldn't give, so the leap itself must have gone that way.
    auto goes = [](Vector3 way) {
        return
            [way] { return Vector3::Dot(Me().transform().position() - from, way) > (dodged ? 1.8f : 0.15f); };
    };
    std::vector<Key> keys{
        {"W", goes({0, 0, 1})},
        {"S", goes({0, 0, -1})},
        {"A", goes({-1, 0, 0})},
        {"D", goes({1, 0, 0})},
        {"Space", [] { return dodged; }},
        {"C", [] { return Me().isSquat; }},
        {"Mouse Left", [] { return struck; }},
        {"Q", [] { return Me().currentWeapon != held; }},
        {"R", [] { return Me().pillCount == 1; }},
        {"F", [] { return PlayerInputCtrl::GameUIActive()->answer->sceneObject().activeSelf(); }}};
    // Nobody wishes for these together: there and back, two things in one hand, a blow while he leaps away.
    std::set<std::string> opposed{"WS", "AD", "Mouse LeftR", "QR", "SpaceMouse Left"};
    // Brings the player into the same state before each pair, presses both keys and watches for
    // 150 frames. A positive value of apart lets b come later, a negative one a.
    auto press = [&](const Key& a, const Key& b, int apart) {
        if (Me().isSquat) Me().StandOrSquat();
        // Q may have left the other weapon in his hand; the blow that struck looks for needs the
        // first one again.
        if (Me().currentWeapon->weaponType == WeaponType::Thrown) Me().WeaponQuickChange();
        Stand({0, 0, -6});
        Me().transform().localEulerAngles({});
        // He is filled up and then hurt a little, so that R has something to heal. The wait lets
        // the deeds of the last pair fade before the starting point is noted.
        Me().FillUp(), Me().ChangeHp(-10), Wait(0.7f);
        PlayerInputCtrl::GameUIActive()->answer->sceneObject().SetActive(false);
        from = Me().transform().position(), held = Me().currentWeapon, dodged = struck = false;
        for (int frame = 0; frame < 150; frame++) {
            // With apart at 1, a goes down in frame 0 and b in frame 1. With -1 it is the other
            // way round, and with 0 both go down in frame 0.
            if (frame == std::max(0, -apart)) Hold(a.name);
            if (frame == std::max(0, apart)) Hold(b.name);
            // Both are let go after a quarter of a second, so a deed that needs longer must carry
            // on by itself.
            if (frame == 15) Hold(a.name, false), Hold(b.name, false);
            Stage::Frame(1 / 60.0f);
            auto& arm = *Me().currentWeapon->animator;
            // The blow and the dodge are over long before the 150 frames are, so it is remembered
            // that they were seen at some time.
            struck = struck || arm.currentState().IsName("NorAttack0");
            dodged = dodged || Me().ContainStation(Station::Dodge);
        }
    };
    // Ten keys make 45 pairs, 5 of which are opposed. The 40 left are tried with three timings
    // each, 120 runs in all.
    for (size_t a = 0; a < keys.size(); a++)
        for (size_t b = a + 1; b < keys.size(); b++)
            for (int apart : {0, 1, -1}) {
                // The names are joined in the order of the table, as b comes after a. An entry
                // such as QR matches only while Q stands before R there, so reordering the keys
                // means rewriting the set.
                if (opposed.count(keys[a].name + keys[b].name)) continue;
                press(keys[a], keys[b], apart);
                EXPECT_TRUE(keys[a].isDone()) << keys[a].name << " with " << keys[b].name << ", " << apart;
                EXPECT_TRUE(keys[b].isDone()) << keys[b].name << " with " << keys[a].name << ", " << apart;
            }
}

TEST_F(PlayerInputTest, TwoKeysThatBothMeanToStandUpDoItOnce) {
    Press("C"), Wait(0.5f);
    ASSERT_TRUE(Me().isSquat);
    // Each of the two alone makes him stand up. If both were carried out as a toggle in the same
    // frame, the second would make him crouch again.
    Hold("C"), Hold("Left Shift"), Wait(0.1f);
    EXPECT_FALSE(Me().isSquat);
}
