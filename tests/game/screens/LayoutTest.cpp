#include "FrontTest.h"
#include "engine/platform/Screen.h"
#include "engine/ui/Canvases.h"
#include "framework/ui/ScreenTemplates.h"
#include "game/screens/DIYGameUI.h"
#include "game/screens/battle/GameUI.h"

struct LayoutTest : FrontTest {
    void SetUp() override {
        FrontTest::SetUp();
        Screen::SetSize(1920, 1080);  // one pixel for each unit
        ASSERT_TRUE(Until([] { return Top() == "OpenAppUI"; }));
    }
    template <class Screen>
    static Screen& Opened(const Args& args = {}) {
        UIController::Open(Screen::className, UITweenType::None, args);
        EXPECT_TRUE(Until([] { return Top() == Screen::className && !UIController::isBusy(); }));
        Frames(2);
        return *View<Screen>();
    }
    static void Finger(Vector2 place, bool down) { Input::SetFinger(0, place, down), Frames(2); }
    static void Drag(const char* control, Vector2 way) {
        Vector2 from = Canvases::CenterOf(*Canvases::FindVisible(control));
        Finger(from, true), Finger(from + way, true), Finger(from + way, false);
    }
    static void Tap(const char* control) { Drag(control, {}); }
    static Vector2 PlaceOf(const Component& control) {
        auto& place = control.transform().localPosition();
        return {place.x, place.y};
    }
};

#define EXPECT_AT(control, x_, y_)             \
    EXPECT_NEAR(PlaceOf(*(control)).x, x_, 1); \
    EXPECT_NEAR(PlaceOf(*(control)).y, y_, 1)

TEST_F(LayoutTest, ControlsStandWhereThePlayerPutThem) {
    for (auto& fault : ScreenTemplates::Check("UI/DIYGameUI/DIYGameUI.prefab")) ADD_FAILURE() << fault;

    Vector2 dodge = PlaceOf(*Opened<GameUI>().dodgeBtn), attack = PlaceOf(*Opened<GameUI>().attackBtn);
    auto& editor = Opened<DIYGameUI>({0.9f});
    EXPECT_EQ(editor.bg->color.a, 0.9f);
    Drag("attackBtn", {-500, 100});
    EXPECT_TRUE(editor.currentWrite->bgLight->sceneObject().activeInHierarchy());
    editor.alphaSlide->value(0.5f);
    Drag("dodgeBtn", {-200, 50});
    Tap("left"), Tap("left"), Tap("up");
    editor.scaleSlide->value(1.25f);
    EXPECT_EQ(editor.scalePercent->text, "125%");

    PressBack();
    EXPECT_EQ(Question(), Language::GetContent("807"));
    PressBack();
    EXPECT_EQ(Question(), "") << "the key is the first answer";
    EXPECT_EQ(Top(), "DIYGameUI");
    Tap("save");
    Answer(0);
    ASSERT_TRUE(Until([] { return Top() == "GameUI" && !UIController::isBusy(); }));
    auto& hud = *View<GameUI>();
    EXPECT_AT(hud.dodgeBtn, dodge.x - 210, dodge.y + 55);
    EXPECT_FLOAT_EQ(hud.dodgeBtn->transform().localScale().x, 1.25f);
    for (Component* part : std::initializer_list<Component*>{hud.attackBtn.Get(), hud.attackBtn1.Get()}) {
        part->sceneObject().SetActive(true);  // as with a weapon
        EXPECT_AT(part, attack.x - 500, attack.y + 100);
        EXPECT_FLOAT_EQ(part->sceneObject().GetComponent<CanvasGroup>()->alpha, 0.5f);
    }

    Opened<DIYGameUI>();
    Tap("reset");
    Answer(1);
    Frames(5);
    EXPECT_AT(View<DIYGameUI>()->write[2], dodge.x, dodge.y);
    PressBack();
    ASSERT_TRUE(Until([] { return Top() == "GameUI" && !UIController::isBusy(); }));
    EXPECT_AT(View<GameUI>()->dodgeBtn, dodge.x, dodge.y);
}

TEST_F(LayoutTest, EachThumbHasItsHalfWhereverTheStickStands) {
    auto sides = [] {
        auto& hud = Opened<GameUI>();
        auto& rest = static_cast<RectTransform&>(hud.leftJoyStick->rest->transform());
        return std::array{Canvases::CenterOf(hud.leftJoyStick->sceneObject()).x,
                          Canvases::CenterOf(hud.rightJoyStick->sceneObject()).x, rest.position().x};
    };
    EXPECT_EQ(sides(), (std::array{480.0f, 1440.0f, 276.0f}));
    Opened<DIYGameUI>();
    Drag("leftJoyStick", {1300, 100});
    Tap("save");
    Answer(0);
    ASSERT_TRUE(Until([] { return Top() == "GameUI" && !UIController::isBusy(); }));
    EXPECT_EQ(sides(), (std::array{1440.0f, 480.0f, 1576.0f}));
    Opened<DIYGameUI>();
    Tap("reset");
    Answer(1);
    Frames(5);
    PressBack();
    ASSERT_TRUE(Until([] { return Top() == "GameUI" && !UIController::isBusy(); }));
    EXPECT_EQ(sides(), (std::array{480.0f, 1440.0f, 276.0f}));
}

TEST_F(LayoutTest, WhatIsNotSavedIsForgotten) {
    auto& editor = Opened<DIYGameUI>();
    Tap("dodgeBtn");
    editor.scaleSlide->value(1.5f);
    auto control = editor.currentWrite;
    Vector2 designed = PlaceOf(*control);
    Finger(Canvases::CenterOf(*Canvases::FindVisible("right")), true);
    Frames(17);
    EXPECT_AT(control, designed.x + 5, designed.y);
    Frames(22);  // a second more
    EXPECT_GT(PlaceOf(*control).x, designed.x + 80);
    Finger({}, false);
    Drag("dodgeBtn", {5000, 0});
    EXPECT_AT(control, 960, designed.y) << "no further than the edge";
    Tap("drop");
    Frames(10);
    EXPECT_FALSE(Canvases::FindVisible("save") &&
                 Canvases::CenterOf(*Canvases::FindVisible("save")).y < 1080);
    PressBack();
    Answer(1);
    ASSERT_TRUE(Until([] { return Top() != "DIYGameUI" && !UIController::isBusy(); }));
    Opened<DIYGameUI>();
    EXPECT_AT(control, designed.x, designed.y);
    EXPECT_FLOAT_EQ(control->transform().localScale().x, 1);
    EXPECT_LT(Canvases::CenterOf(*Canvases::FindVisible("save")).y, 1080) << "the panel hangs there again";
}

TEST_F(LayoutTest, KeysHavePlacesOfTheirOwn) {
    using enum PlayerInputCtrl::Hands;
    auto place = [](PlayerInputCtrl::Hands hands) {
        PlayerInputCtrl::hands = hands;
        Frames(2);
        return PlaceOf(*View<GameUI>()->dodgeBtn);
    };
    Opened<GameUI>();
    Vector2 byTouch = place(Touch), byKeys = place(Keys);
    ASSERT_GT((byTouch - byKeys).Length(), 50);
    auto& editor = Opened<DIYGameUI>();
    EXPECT_FALSE(Canvases::FindVisible("attackBtn")) << "a key has it";
    EXPECT_AT(editor.write[2], byKeys.x, byKeys.y);
    Drag("dodgeBtn", {-200, 50});
    Tap("save");
    Answer(0);
    ASSERT_TRUE(Until([] { return Top() == "GameUI" && !UIController::isBusy(); }));
    for (auto& [hands, wanted] : {std::pair{Pad, byKeys + Vector2{-200, 50}}, {Touch, byTouch}}) {
        Vector2 now = place(hands);
        EXPECT_NEAR(now.x, wanted.x, 1);
        EXPECT_NEAR(now.y, wanted.y, 1);
    }
}
