/*
 * Plays the battle screen against a player that only writes down its orders. Fingers, clicks and
 * events go in; the checks read the written words and the alpha, place and visibility of the
 * controls. The screen reads the player's state through condition(), so a test changes `now` and
 * lets frames pass before it looks. Stations such as Running or Story are announced by hand
 * through `added` and `removed`. PlayerInputCtrl::hands and the AboveFlow hooks are static, so a
 * test that changes them has to think of the next one.
 */
#include "FrontTest.h"
#include "engine/platform/Screen.h"
#include "engine/ui/Canvases.h"
#include "framework/ui/ScreenTemplates.h"
#include "game/flow/AboveFlow.h"
#include "game/player/IBattlePlayer.h"
#include "game/screens/battle/BattleControl.h"
#include "game/screens/battle/GameUI.h"

// Writes down what it is told to do.
struct TestPlayer : Object, IBattlePlayer {
    // Filled by position, so the order of Condition's fields counts.
    Condition now{80, 100, 50, 100, 30, 50, 2, true, false, false, false, Condition::Sword, "sword"};
    Event<PlayerStation> added, removed;
    std::string told;
    // Kept out of the written words, as they change with every bit of a drag: direction is the
    // last one given, looked is the sum of all.
    Vector2 direction, looked;

    void Say(const char* what) { told += (told.empty() ? "" : " ") + std::string(what); }
    // Hands over the words and empties the log, so each check sees only what was said since the
    // one before.
    std::string Told() { return std::exchange(told, ""); }

    Condition condition() const override { return now; }
    void Listen(Callback<PlayerStation> add, Callback<PlayerStation> remove) override {
        added.Add(add), removed.Add(remove);
    }
    void StartMove(EInputType) override { Say("move"); }
    void Movement(Vector2 way, EInputType) override { direction = way; }
    void StopMove() override { Say("stand"); }
    // The state follows the order at once, so the next condition() already tells of the run;
    // StopRun takes it back the same way.
    void StartRun() override { Say("run"), now.isRun = true; }
    void StopRun() override { Say("walk"), now.isRun = false; }
    void StartRotate() override { Say("look"); }
    void Rotate(Vector2 pixels) override { looked = looked + pixels; }
    void StopRotate() override { Say("gaze"); }
    void AttackBtnDown() override { Say("attack"); }
    void AttackBtnUp() override { Say("release"); }
    void StandOrSquat() override { Say("crouch"); }
    void Dodge() override { Say("dodge"); }
    void WeaponQuickChange() override { Say("swap"); }
    void UsePill() override { Say("pill"); }
    void ExitHideProp() override {}
};

struct HudTest : FrontTest {
    Pin<TestPlayer> player = New<TestPlayer>();

    void SetUp() override {
        FrontTest::SetUp();
        Screen::SetSize(1920, 1080);  // one pixel for each unit
        ASSERT_TRUE(Until([] { return Top() == "OpenAppUI"; }));
        // Set before GameUI opens, so that the screen has its player from the first frame on.
        IBattlePlayer::current = Ref<IBattlePlayer>(player.Get());
        UIController::Open("GameUI", UITweenType::None);
        ASSERT_TRUE(Until([] { return Top() == "GameUI" && !UIController::isBusy(); }));
        Frames(2);
    }
    void TearDown() override {
        FrontTest::TearDown();
        // The static reference would outlive the player, which goes with the fixture. It is
        // cleared only after the game itself has been torn down.
        IBattlePlayer::current = {};
        // Tests of lessons swap this hook; without the reset their answer would hold for the next
        // test too.
        AboveFlow::teachingIsStart = [](TeachingName) { return true; };
    }
    static GameUI& Hud() { return *View<GameUI>(); }
    // The control has to be visible at the moment of the call, since the result of the search is
    // used unchecked.
    static Vector2 At(const char* control) { return Canvases::CenterOf(*Canvases::FindVisible(control)); }
    // The same finger set down again at another place is a drag. Two frames pass, so the caller
    // finds the effect already there.
    static void Finger(int finger, Vector2 place, bool down = true) {
        Input::SetFinger(finger, place, down);
        Frames(2);
    }
    static bool Shows(const Component& control) { return control.sceneObject().activeInHierarchy(); }
};

// Each fault becomes a failure of its own, so one run lists them all.
TEST_F(HudTest, ItsTemplatesFitTheirClasses) {
    for (std::string name : {"GameUI", "GameUIPlayerState", "UIInteractionNode"})
        for (auto& fault : ScreenTemplates::Check("UI/GameUI/" + name + ".prefab")) ADD_FAILURE() << fault;
}

TEST_F(HudTest, EnergyHasAFlameForEachTenAndThereIsRoomForAll) {
    auto& panel = *Hud().playerStateUI;
    // One flame for each full ten: 260 gives 26 flames, and 215 lights 21, the odd 5 none. With 9
    // of 100 there are 10 flames and none burns. The smaller row comes second, so flames left over
    // from the first have to go.
    for (auto [most, now, all, lit] : {std::tuple{260, 215, 26, 21}, {100, 9, 10, 0}}) {
        player->now.maxEnergy = float(most), player->now.energy = float(now);
        Frames(3);
        auto isThere = [](auto& flame) { return flame->activeSelf(); };
        // A flame that is there but spent has its first child switched off.
        auto burns = [&](auto& flame) { return isThere(flame) && isThere(flame->children().at(0)); };
        EXPECT_EQ(std::count_if(panel.flames.begin(), panel.flames.end(), isThere), all);
        EXPECT_EQ(std::count_if(panel.flames.begin(), panel.flames.end(), burns), lit);
        float row = RectTransform::Get(panel.faliRoot->transform()).sizeDelta().x;
        auto& life = RectTransform::Get(panel.hpBar->sceneObject().parent()->transform());
        // Even 26 flames may not reach beyond the frame around the life bar; 0.1 is left for
        // rounding.
        EXPECT_LT(row, life.sizeDelta().x + 0.1f);
    }
}

TEST_F(HudTest, TheStickMovesAtFullSpeedFromHalfItsWayOn) {
    Vector2 from{200, 200};
    Finger(0, from);
    struct Case {
        Vector2 way;  // in parts of the knob's way
        Vector2 direction;
    };
    // The direction is twice the way, cut off at length 1: 0.3 of the way gives 0.6, half of it
    // gives 1, and so does four times the way. At 0.02 the stick still rests; doubled it would be
    // 0.04, which the tolerance of 0.03 does not let through.
    for (auto& [way, direction] : {Case{{0.3f, 0}, {0.6f, 0}}, Case{{0, -0.25f}, {0, -0.5f}},
                                   Case{{0.5f, 0}, {1, 0}}, Case{{4, 0}, {1, 0}}, Case{{0.02f, 0}, {0, 0}}}) {
        // The knob's way is 100 pixels, so 0.3 is a finger 30 pixels from where it came down.
        Finger(0, from + way * 100);
        EXPECT_NEAR(player->direction.x, direction.x, 0.03f);
        EXPECT_NEAR(player->direction.y, direction.y, 0.03f);
    }
    // One order for the whole drag: neither a new direction nor the rest at its end gives another
    // word.
    EXPECT_EQ(player->Told(), "move");
    Frames(20);
    EXPECT_LT(Hud().hideGroup->alpha, 0.01f) << "a long way fades the quiet controls";
    // Two fades overlap here. The lifted finger brings hideGroup back at once while PlayFade is
    // still at work on uiCanvas, and the end of the one must not stop the other.
    Hud().uiCanvas->alpha = 0;
    Hud().PlayFade([] {});
    Finger(0, from, false);
    EXPECT_EQ(player->Told(), "stand");
    EXPECT_EQ(Hud().hideGroup->alpha, 1);
    Frames(20);
    EXPECT_EQ(Hud().uiCanvas->alpha, 1) << "the whole screen still comes back";
}

TEST_F(HudTest, AThumbThatOnlyRestsMovesNobody) {
    // Put down and not moved: the stick appears under the finger, but no order goes out and the
    // quiet controls stay.
    Finger(0, {200, 200});
    Frames(20);
    EXPECT_EQ(player->Told(), "");
    EXPECT_EQ(Hud().hideGroup->alpha, 1);
    EXPECT_TRUE(Shows(*Hud().pot));
    Finger(0, {200, 300});
    // The finger is never lifted here, so the pause alone has to end the walk. The drag before it
    // has left its own word in the log, hence the search for one word instead of a comparison.
    World::Notify([](Component& one) { one.OnApplicationPause(true); });
    EXPECT_NE(player->Told().find("stand"), std::string::npos);
    EXPECT_FALSE(Shows(*Hud().pot)) << "the system keeps the finger to itself from then on";
}

TEST_F(HudTest, AnotherFingerDoesNotTakeTheStick) {
    Finger(0, {200, 200});
    Finger(0, {200, 300});
    // The second finger comes down and moves to the right while the first holds the stick straight
    // up. Were it followed, x would leave 0.
    Finger(1, {400, 500});
    Finger(1, {450, 500});
    EXPECT_NEAR(player->direction.x, 0, 0.03f);
    EXPECT_NEAR(player->direction.y, 1, 0.03f);
    Finger(1, {450, 500}, false);
    EXPECT_NEAR(player->direction.y, 1, 0.03f);
    EXPECT_TRUE(Shows(*Hud().pot));
    Finger(0, {200, 300}, false);
    EXPECT_EQ(player->Told(), "move stand");

    // Stop comes while the finger is still down. Its next move, 100 pixels to the side, and its
    // lift must add nothing; only a new touch could start the stick again.
    Finger(0, {200, 200});
    Finger(0, {200, 300});
    Hud().leftJoyStick->Stop();  // by a lesson
    Finger(0, {300, 300});
    EXPECT_EQ(player->Told(), "move stand");
    Finger(0, {300, 300}, false);
    EXPECT_FALSE(Shows(*Hud().pot));
}

TEST_F(HudTest, SlidingIntoTheRunAreaRuns) {
    Finger(0, {200, 200});
    // The run area shows itself only when the stick is pushed, here 60 pixels up, so its place can
    // be asked for from now on.
    Finger(0, {200, 260});
    ASSERT_TRUE(Shows(*Hud().runRt));
    Finger(0, At("runRt"));
    // TestPlayer announces no station by itself, so the test does it after each order.
    player->added(PlayerStation::Running);
    EXPECT_EQ(player->Told(), "move run");
    // Back to 10 pixels from the start: out of the run area, but still on the stick, so he walks
    // on and there is no stand.
    Finger(0, {200, 210});
    player->removed(PlayerStation::Running);
    EXPECT_EQ(player->Told(), "walk");
    player->now.notRun = true;  // out of breath
    Finger(0, {200, 230});
    EXPECT_FALSE(Hud().runRoot->activeSelf());
    player->now.notRun = false;
    // One pixel further, so that the stick is moved once more now that running is allowed again;
    // the area has to be back before At can find it.
    Finger(0, {200, 231});
    Finger(0, At("runRt"));
    Finger(0, At("runRt"), false);
    // Lifted inside the run area, the finger ends both the way and the run, in this order.
    EXPECT_EQ(player->Told(), "run stand walk");
}

TEST_F(HudTest, PadAndButtonAreOneAttackAndBothLook) {
    Vector2 pad = At("attackBtn"), free{1100, 500};
    // Button and finger overlap: the button goes down first and up first, while the finger stays
    // on the pad. That is one attack, and its release waits for the finger.
    Hud().AttackBtnDown(ButtonTriggerType::Point);
    Finger(1, pad);
    Hud().AttackBtnUp(ButtonTriggerType::Point);
    Finger(1, pad + Vector2{30, 10});
    // Pixels are passed on unscaled and once; counted by both the pad and the button they would
    // add up to 60 and 20.
    EXPECT_FLOAT_EQ(player->looked.x, 30);
    EXPECT_FLOAT_EQ(player->looked.y, 10);
    Finger(1, pad, false);
    EXPECT_EQ(player->Told(), "attack look release gaze");

    // Now the look begins on the free part and the pad joins it. There is no second look, and
    // lifting finger 1 ends the attack but not the look.
    Finger(0, free);
    Finger(0, free + Vector2{20, 0});
    Finger(1, pad);
    Finger(1, pad, false);
    Finger(0, free, false);
    EXPECT_EQ(player->Told(), "look attack release gaze")
        << "looking goes on until the last finger of the two is lifted";
}

TEST_F(HudTest, ButtonsDoWhatTheySayWhileTheyCan) {
    for (auto& [name, does] : std::vector<std::pair<const char*, const char*>>{
             {"dodgeBtn", "dodge"}, {"crouchBtn", "crouch"}, {"changeBtn", "swap"}, {"pillBtn", "pill"}}) {
        Vector2 place = At(name);
        Finger(0, place);
        EXPECT_EQ(player->Told(), does) << "at the press";
        Finger(0, place, false);
        EXPECT_EQ(player->Told(), "") << "and once";
    }
    // Both buttons are hidden rather than greyed, whereas the pill at full life below stays and
    // only stops taking presses.
    player->now.canStand = false;  // under something low
    Frames(1);
    EXPECT_FALSE(Shows(*Hud().crouchBtn));
    EXPECT_FALSE(Shows(*Hud().dodgeBtn));

    player->now.hp = player->now.maxHp;
    Frames(1);
    EXPECT_FALSE(Hud().pillBtn->interactable);
    // Both changes fall before the next frame, so the screen sees a single step to 3 pills and
    // answers it with the animation.
    player->now = {};
    player->now.pillCount = 3;
    Frames(2);
    EXPECT_EQ(Hud().pillCount->text, "3");
    EXPECT_TRUE(Hud().huluAddAnim->activeSelf());
    Hud().Refresh({});  // nothing in hand
    EXPECT_FALSE(Shows(*Hud().attackBtn));
    EXPECT_FALSE(Shows(*Hud().weaponBtn));

    // Death comes and goes inside the Story. The end of one station may not bring the controls
    // back while another still holds them hidden.
    player->added(PlayerStation::Story);
    EXPECT_FALSE(Shows(*Hud().leftJoyStick));
    player->added(PlayerStation::Death);
    player->removed(PlayerStation::Death);
    EXPECT_FALSE(Shows(*Hud().leftJoyStick)) << "the scene goes on";
    player->removed(PlayerStation::Story);
    EXPECT_TRUE(Shows(*Hud().leftJoyStick));
}

TEST_F(HudTest, LessonsUncoverTheControls) {
    // Only the first lesson has begun, so after TeachBtnInit the stick alone is uncovered among
    // the controls checked here.
    AboveFlow::teachingIsStart = [](TeachingName lesson) { return lesson == TeachingName::MoveTeaching; };
    Hud().TeachBtnInit();
    Frames(1);
    EXPECT_TRUE(Shows(*Hud().leftJoyStick));
    for (Component* control : std::vector<Component*>{Hud().dodgeBtn.Get(), Hud().crouchBtn.Get(),
                                                      Hud().changeBtn.Get(), Hud().pillBtn.Get()})
        EXPECT_FALSE(Shows(*control));
    // Lessons are compared by their order in the enum: DodgeTeaching and all before it have begun.
    // The event has to be enough, without a second TeachBtnInit.
    AboveFlow::teachingIsStart = [](TeachingName lesson) { return lesson <= TeachingName::DodgeTeaching; };
    EventCenter::Dispatch(Events::GameTeachStart, TeachingName::DodgeTeaching);
    Frames(1);
    EXPECT_TRUE(Shows(*Hud().dodgeBtn));
}

// The hook is set in the constructor because SetUp already opens GameUI, which has to find the
// lessons not completed. The destructor runs after TearDown, so the answer holds for the whole
// test.
struct NewHudTest : HudTest {
    NewHudTest() {
        AboveFlow::completeTeaching = [](TeachingName) { return false; };
    }
    ~NewHudTest() override {
        AboveFlow::completeTeaching = [](TeachingName) { return true; };
    }
};

TEST_F(NewHudTest, AButtonThatComesUnderAnotherScreenCoversNone) {
    auto& row = *Hud().topBtnsGroup;
    ASSERT_FALSE(Shows(*row.bagBtn));
    // The lesson starts while GameUI is hidden, so the button joins its row unseen, and the row
    // has to be in order once the screen is back.
    UIController::Get("GameUI")->isVisiable(false);
    EventCenter::Dispatch(Events::GameTeachStart, TeachingName::BagTeaching);
    UIController::Get("GameUI")->isVisiable(true);
    Frames(2);
    auto at = [](auto& button) { return Canvases::CenterOf(button->sceneObject()).x; };
    // Without a new layout the two could lie on one another; their centres have to be more than 50
    // units apart.
    EXPECT_GT(at(row.bagBtn), at(row.setBtn) + 50);
}

TEST_F(HudTest, DotsLightWhileSomethingIsNew) {
    struct Thing : Object, IRedPoint {
        bool isNew = true;
        bool redPointIsOn() const override { return isNew; }
    };
    auto thing = New<Thing>();
    auto& row = *Hud().topBtnsGroup;
    for (auto& [button, dot] : {std::pair{row.bagBtn, row.bagRedPoint},
                                {row.faqiBtn, row.upgradeRedPoint},
                                {row.taskBtn, row.taskRedpoint}}) {
        thing->isNew = true;
        dot->SetTarget({Ref<IRedPoint>(thing.Get())});
        // A dot counts as shown only if its parents are active too, so its button is switched on
        // first.
        button->OnActive(true);
        Frames(1);
        EXPECT_TRUE(Shows(*dot)) << button->sceneObject().name;
        thing->isNew = false;
        // This event is what tells the dot. It has to go out within the call, as no frame passes
        // before the check.
        thing->onSwitchStation();
        EXPECT_FALSE(Shows(*dot));
    }
}

TEST_F(HudTest, WhatIsNewGlowsUntilHeHasLookedAlsoWhenHeGoesOnLater) {
    // Clears the stack and opens GameUI anew, so whatever still glows afterwards was remembered
    // outside the look of the old screen.
    auto comeBack = [] {
        UIController::ClearStack(true, true);
        UIController::Open("GameUI", UITweenType::None);
        ASSERT_TRUE(Until([] { return Top() == "GameUI" && !UIController::isBusy(); }));
        Frames(2);
    };
    // The map first, the weapon second.
    auto glow = [] {
        return std::pair(Hud().topBtnsGroup->mapTip->activeSelf(), Hud().weaponTip->activeSelf());
    };
    EXPECT_EQ(glow(), std::pair(false, false));
    // Both kinds of news arrive before the screen is opened again. Then each is looked at in turn,
    // and must put out its own glow and leave the other: both, the weapon alone, none.
    EventCenter::Dispatch(Events::OnNodeEnter, Ref<NodeBase>());
    Hud().OnGetNewWeapon(23002);
    comeBack();
    EXPECT_EQ(glow(), std::pair(true, true));
    Hud().topBtnsGroup->OnMapBtn();
    comeBack();
    EXPECT_EQ(glow(), std::pair(false, true));
    Hud().WeaponBtnDown();
    comeBack();
    EXPECT_EQ(glow(), std::pair(false, false));
}

// Wherever somebody stands, what he says and its prompt leave free what the player has to see and touch.
TEST_F(HudTest, WhatIsSaidCoversNoControl) {
    Ref<UIInteractionNode> prompt;
    // The prefab may arrive some frames later, so the test waits for it before it measures.
    AssetLoad::Instantiate(
        "UI/GameUI/UIInteractionNode.prefab", Hud().handNode->transform(),
        [&](const Ref<SceneObject>& made) { prompt = made->GetComponent<UIInteractionNode>(); });
    ASSERT_TRUE(Until([&] { return bool(prompt); }));
    // How far a prompt reaches below and above its own point, from the foot of the answer to the
    // top of the button, measured on the real prefab.
    float below = RectTransform::Get(prompt->failTips->sceneObject().parent()->transform()).offsetMin().y,
          above = RectTransform::Get(prompt->btn->transform()).offsetMax().y;
    // Keys and touch are tried apart, as the controls to be kept free are asked for anew under
    // each. Touch comes last and so stays set.
    for (auto hands : {PlayerInputCtrl::Hands::Keys, PlayerInputCtrl::Hands::Touch}) {
        PlayerInputCtrl::hands = hands;
        Frames(2);
        auto controls = BattleControl::Seen();
        // With an empty list the loops below would check nothing and pass.
        ASSERT_GT(controls.size(), 6u);
        // Half the width of the words, from none to 960 units in all. For each width the places go
        // over the whole screen in steps of 60, from its middle out: 33 across and 19 up, 627 in
        // all.
        for (float half : {0.0f, 200.0f, 480.0f})  // of what is said
            for (float x = -960; x <= 960; x += 60)
                for (float y = -540; y <= 540; y += 60) {
                    Vector2 at = UIInteractionNode::KeepClear({x, y}, {half, half});
                    Vector2 low = at + Vector2{-half, below}, high = at + Vector2{half, above};
                    for (auto& control : controls) {
                        // Two boxes are apart if one ends before the other begins, across or in
                        // height; edges may touch. With half 200 and at.x 100 the words reach from
                        // -100 to 300, so a control that begins at 300 is free.
                        bool isFree = high.x <= control.x || low.x >= control.Max().x ||
                                      high.y <= control.y || low.y >= control.Max().y;
                        EXPECT_TRUE(isFree) << (hands == PlayerInputCtrl::Hands::Touch ? "touch: " : "keys: ")
                                            << half << " at " << x << " " << y;
                    }
                }
    }
}

TEST_F(HudTest, PromptsComeAndGoAndTheNearestIsUsed) {
    struct UsedPoint : LookPoint {  // by itself it would find that nobody is near
        int uses = 0;
        float aside = 0;
        bool canInteractive() override { return true; }
        // Counts the use and returns true, since the count is never 0 after it.
        bool Interactive() override { return ++uses; }
        float Aside() const override { return aside; }
        void OnFrame() override {}
    };
    std::vector<Ref<UsedPoint>> points;
    for (int i = 0; i < 2; i++) {
        points.push_back(Ref<UsedPoint>(SceneObject::Create("Point").AddComponent<UsedPoint>()));
        points[i]->isCircle = false;  // within reach
        points[i]->OpenInteractionNode();
    }
    // Prompts are made with a delay, and their list keeps the order in which the points were
    // opened.
    ASSERT_TRUE(Until([] { return Hud().handNode->interNodes.size() == 2; }, 2));
    EXPECT_EQ(points[1]->uiNode, Hud().handNode->interNodes[1]);
    // The points' OnFrame does nothing, so the test itself switches the prompts on and off. Only
    // those that are shown can be used.
    for (auto& node : Hud().handNode->interNodes) node->sceneObject().SetActive(true);
    // The smaller Aside wins: 0 of the second point against 10 of the first, though the first was
    // opened earlier.
    points[0]->aside = 10;
    Hud().InterfaceBtn();
    EXPECT_EQ(points[0]->uses, 0);
    EXPECT_EQ(points[1]->uses, 1);
    for (auto& node : Hud().handNode->interNodes) node->sceneObject().SetActive(false);
    Hud().InterfaceBtn();
    EXPECT_FALSE(Shows(*Hud().answer)) << "it was for the same thing";
    points[0]->CloseInteractionNode();
    EXPECT_EQ(Hud().handNode->interNodes.size(), 1u);

    points[0]->OpenInteractionNode();  // with the prompt that became free; for the next one it has to be made
    // Closed before its prompt could be made. The finished prompt must not join the two that are
    // there, so the full half second has to pass without a third.
    auto& passed = SceneObject::Create("Point").AddComponent<UsedPoint>();
    passed.OpenInteractionNode();
    passed.CloseInteractionNode();
    EXPECT_FALSE(Until([] { return Hud().handNode->interNodes.size() > 2; }, 0.5f))
        << "it came too late to be shown";
}

TEST_F(HudTest, APromptsWordsAreInThePictureFromTheFirstOn) {
    struct TellingPoint : LookPoint {
        std::string words;
        bool canInteractive() override { return true; }
        bool isButtonActive() const override { return true; }
        std::string tips() const override { return words; }
        void OnFrame() override {}
    };
    auto& eye = SceneObject::Create("Eye").AddComponent<Camera>();
    // The camera stands at the origin and the point 3 to its right and 4 ahead, which puts the
    // prompt well towards the right edge, where long words could run out of the picture.
    AboveFlow::playerCamera = [eye = Ref<Camera>(eye)] { return eye; };
    auto& point = SceneObject::Create("Point").AddComponent<TellingPoint>();
    point.transform().position({3, 0, 4});
    point.isCircle = false;  // within reach
    point.OpenInteractionNode();
    ASSERT_TRUE(Until([&] { return bool(point.uiNode); }));
    auto& prompt = *Hud().handNode->interNodes.front();
    auto& slip = RectTransform::Get(prompt.showTips->sceneObject().parent()->transform());
    // Empty and full take turns, so the slip has to appear twice, each time with words of another
    // length.
    for (std::string words :
         {"", "The door is barred from the other side", "", "Somebody has nailed it up"}) {
        point.words = words;
        // A single frame: the new words must be measured and moved in before they are first seen.
        Frames(1);
        ASSERT_TRUE(Shows(prompt));
        EXPECT_EQ(slip.sceneObject().activeInHierarchy(), !words.empty());
        // Counted from the middle of a screen 1920 wide, so 960 is its right edge.
        float end = RectTransform::Get(prompt.transform()).anchoredPosition().x + slip.offsetMax().x;
        EXPECT_TRUE(words.empty() || end < 960) << words << " ends at " << end;
    }
    // The hook holds a reference to this test's camera and would keep it for later tests.
    AboveFlow::playerCamera = [] { return Ref<Camera>(); };
}

TEST_F(HudTest, NoAnswerHangsUnderAnotherThingsName) {
    struct SayingPoint : LookPoint {
        float aside = 0;
        bool canInteractive() override { return true; }
        bool isButtonActive() const override { return true; }
        bool Interactive() override { return true; }
        std::string tips() const override { return "Souls"; }
        std::string interactiveTips() const override { return "That is road money."; }
        float Aside() const override { return aside; }
        void OnFrame() override {}
    };
    PlayerInputCtrl::hands = PlayerInputCtrl::Hands::Keys;
    auto& eye = SceneObject::Create("Eye").AddComponent<Camera>();
    AboveFlow::playerCamera = [eye = Ref<Camera>(eye)] { return eye; };
    auto& she = SceneObject::Create("She").AddComponent<SayingPoint>();
    auto& other = SceneObject::Create("Other").AddComponent<SayingPoint>();
    she.transform().position({0, 0, 3});
    for (auto* point : {&she, &other}) {
        point->isCircle = false;  // within reach
        point->OpenInteractionNode();
        ASSERT_TRUE(Until([&] { return bool(point->uiNode); }));
    }
    auto& prompt = *she.uiNode.As<UIInteractionNode>();
    // She stands at 0, 0, 3. The first two places are so close that her answer would seem to
    // belong to the other; one unit to the side or below leaves room for both.
    for (auto& [place, stays] : {std::pair{Vector3{0.1f, 0, 3}, false},
                                 {Vector3{-0.2f, -0.2f, 3}, false},
                                 {Vector3{1, 0, 3}, true},
                                 {Vector3{0, -1, 3}, true}}) {
        other.transform().position(place);
        // The smaller Aside has the key: she with 0 against 1, so the click is hers.
        she.aside = 0, other.aside = 1;
        Frames(2);
        prompt.Click();
        Frames(2);
        EXPECT_TRUE(Shows(*prompt.failTips)) << "while her prompt is the one that the key presses";
        // Later siblings are drawn over earlier ones, so her prompt has to come after the other.
        EXPECT_GT(prompt.transform().siblingIndex(),
                  other.uiNode.As<UIInteractionNode>()->transform().siblingIndex())
            << "and nothing lies on its words";
        // Now 2 against 1: the key passes to the other thing, and her answer may stay only where
        // the two are far enough apart.
        she.aside = 2;
        Frames(2);
        EXPECT_EQ(Shows(*prompt.failTips), stays) << place.x << " " << place.y;
    }
    AboveFlow::playerCamera = [] { return Ref<Camera>(); };
}

TEST_F(HudTest, TheDeadAreToldNothing) {
    // 0 comes first, as an answer given at 80 could still be standing in the next round.
    for (float hp : {0, 80}) {
        player->now.hp = hp;
        Hud().TellWhyNot("mapBtn");
        EXPECT_EQ(Shows(*Hud().answer), hp > 0);
    }
}

TEST_F(HudTest, AScenesPictureIsFree) {
    using enum PlayerInputCtrl::Hands;
    PlayerInputCtrl::hands = Keys;
    for (auto scene : {PlayerStation::Ass, PlayerStation::Excute, PlayerStation::Death}) {
        player->now.isFighting = true;  // when the bars outlast whatever else fades
        // Long enough for the menus to have faded in the fight before the last blow falls.
        Frames(20);
        player->now.isFighting = false;  // it was the last blow
        for (int frame = 0; frame < 20; frame++) {
            Frames(1);
            // Three frames go by between the end of the fight and the scene. The menus must not
            // begin to come back in that gap, so their alpha is checked in every frame.
            if (frame == 2) player->added(scene);
            EXPECT_EQ(Hud().hideGroup->alpha, 0) << "no menus over it";
        }
        EXPECT_EQ(Hud().uiCanvas->alpha, 0);
        // In a fight the bars may ignore the alpha of their parents. Left so, they would be seen
        // over the scene although uiCanvas is at 0.
        EXPECT_FALSE(Hud().playerStateUI->topRoot->ignoresParents);
        // Closing a screen brings GameUI to the top again, and this return must not uncover it
        // while the scene still runs.
        UIController::Open("BattleSettingUI", UITweenType::None, {2});  // by the last press before it
        ASSERT_TRUE(Until([] { return Top() == "BattleSettingUI" && !UIController::isBusy(); }));
        UIController::PhysicalBack();
        ASSERT_TRUE(Until([] { return Top() == "GameUI" && !UIController::isBusy(); }));
        EXPECT_EQ(Hud().uiCanvas->alpha, 0);
        player->removed(scene);
        // After 8 frames the screen as a whole is back but the menus are not; they follow within
        // the second allowed below.
        Frames(8);
        EXPECT_EQ(Hud().uiCanvas->alpha, 1);
        EXPECT_EQ(Hud().hideGroup->alpha, 0) << "it may lead into the next fight";
        EXPECT_TRUE(Until([] { return Hud().hideGroup->alpha == 1; }, 1));
    }
    PlayerInputCtrl::hands = Touch;
}

TEST_F(HudTest, InAFightMenusAreSeenByTouchAndWhereThereIsTime) {
    using enum PlayerInputCtrl::Hands;
    struct Case {
        PlayerInputCtrl::Hands hands;
        bool fights, waits;
        float seen;
    };
    // In a running fight only touch keeps the menus. Keys get them back when the choice of weapons
    // is open, which is the waiting case, or when there is no fight.
    for (auto& [hands, fights, waits, seen] : {Case{Touch, true, false, 1},
                                               {Keys, true, false, 0},
                                               {Pad, true, false, 0},
                                               {Keys, true, true, 1},
                                               {Keys, false, false, 1}}) {
        PlayerInputCtrl::hands = hands;
        player->now.isFighting = fights;
        if (waits) Hud().WeaponBtnDown();
        Frames(20);
        EXPECT_EQ(Hud().hideGroup->alpha, seen) << int(hands) << fights << waits;
        // The second press closes what the first has opened, so the next case starts without it.
        if (waits) Hud().WeaponBtnDown();
    }
    PlayerInputCtrl::hands = Touch;
}

TEST_F(HudTest, AThumbWaitsForTheEndOfADodge) {
    // Gives what was said during the dodge and after it, with a bar between. Both times a finger
    // presses the button; only `hands` differs, so that alone decides whether the order waits.
    auto press = [&](bool byTouch) {
        PlayerInputCtrl::hands = byTouch ? PlayerInputCtrl::Hands::Touch : PlayerInputCtrl::Hands::Keys;
        player->added(PlayerStation::Dodge);
        Finger(1, At("crouchBtn"));
        std::string during = player->Told();
        player->removed(PlayerStation::Dodge);
        Frames(2);
        std::string after = player->Told();
        // Lifted after both readings: a word caused by the lift of the first press would turn up
        // at the front of the second.
        Finger(1, {}, false);
        return during + "|" + after;
    };
    EXPECT_EQ(press(true), "|crouch");
    EXPECT_EQ(press(false), "crouch|") << "the player remembers what keys ask for";
    PlayerInputCtrl::hands = PlayerInputCtrl::Hands::Touch;
}
