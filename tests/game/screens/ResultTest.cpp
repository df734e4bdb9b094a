#include "FrontTest.h"
#include "framework/ui/BlackMaskChange.h"
#include "game/progression/ProgressionClasses.h"
#include "game/screens/FailUI.h"
#include "game/screens/SuccessUI.h"

struct ResultTest : FrontTest {
    void SetUp() override {
        GameTest::Run("Start", {AddWeaponClasses, AddScreenClasses, AddProgressionClasses});
        ASSERT_TRUE(Until([] { return Top() == "OpenAppUI" || Top() == "MainUI"; }));
        Language::ChangeLanguage(Language::English);
    }
    void TearDown() override {
        PlayedRun::last = {};
        FrontTest::TearDown();
    }
    static BlackMaskChange& Dark() { return *BlackMaskChange::Instance; }
    static bool IsDark() { return Dark().sceneObject().activeSelf(); }
    static void Wait(float seconds) { Frames(int(std::round(seconds / 0.05f))); }
};

TEST_F(ResultTest, WhatIsToldOfTheRun) {
    PlayedRun::last = {3, 7, 2, 12};
    MoneyInfo::OwnMoney(MoneyType::Chakras, 150);  // all that a boss left
    struct Case {
        const char* screen;
        int mission;
        float seconds;
        const char *difficulty, *time, *last;
    };
    for (auto& one : {Case{"SuccessUI", 17001, 3725, "Normal", "1 h 2 min 5 s", "3"},
                      Case{"SuccessUI", 17002, 59.9f, "Hard", "0 min 59 s", "3"},
                      Case{"FailUI", 17002, 59, "Hard", "0 h 0 min 59 s", "7"}}) {
        BattleController::EnterBattle(Mission::Find(one.mission), EnterNodeType::Restart);
        ASSERT_TRUE(Until([] { return BattleController::ctrlProcedure()->isStartFight; }));
        BattleController::ctrlProcedure()->gameTime = one.seconds;
        int done = 0;
        Callback<> next = [&] { done++; };
        UIController::Open(one.screen, UITweenType::Fade, {next});
        ASSERT_TRUE(Until([&] { return Top() == one.screen && !UIController::isBusy(); }));

        auto& view = *UIController::Get(one.screen)->viewBase().As<ResultUI>();
        EXPECT_EQ(view.difficulty->text, one.difficulty);
        EXPECT_EQ(view.timeText->text, one.time);
        EXPECT_EQ(view.killText->text, "12");
        EXPECT_EQ(view.deatthText->text, "2");
        EXPECT_EQ(one.screen == std::string("FailUI") ? View<FailUI>()->bulletText->text
                                                      : View<SuccessUI>()->alchemytText->text,
                  one.last);

        auto won = Ref<UIViewBase>(view).As<SuccessUI>();
        EXPECT_EQ(won ? won->chakras->count->text : "150", "150");

        PressBack();  // goes on like the button, once
        view.OnClickDoneBtn();
        EXPECT_EQ(done, 1);
        BattleController::ExitBattle(OutGameStation::Win);
        ASSERT_TRUE(Until([] { return Top() == "MainUI" && !UIController::isBusy(); }));
    }
}

TEST_F(ResultTest, TheDarkComesAndGoes) {
    Dark().Close(0);
    EXPECT_FALSE(IsDark());

    int told = 0;
    Dark().OnComplete([&] { told++; });
    Dark().Open(0.25f);
    TimeHelper::Pause();
    Wait(0.4f);
    EXPECT_TRUE(IsDark());
    EXPECT_EQ(Dark().maskImage->color.a, 1);
    EXPECT_EQ(told, 1);
    TimeHelper::Continue();

    // Whoever dies while it is still clearing up stays in the dark.
    Dark().Close(0.5f);
    Wait(0.2f);
    Dark().Black();
    Wait(0.5f);
    EXPECT_TRUE(IsDark());
    EXPECT_EQ(Dark().maskImage->color.a, 1);

    Dark().Open(0.25f);
    Dark().Close(0.25f);
    Wait(0.4f);
    EXPECT_FALSE(IsDark());
    EXPECT_EQ(told, 1);
}

TEST_F(ResultTest, ALineInTheDarkStandsStillWithTheGame) {
    Dark().Black();
    TimeHelper::Pause();
    Dark().ShowText("Light another lamp.");
    Wait(1);
    EXPECT_EQ(Dark().text->visibleCount, 0);
    Dark().ShowText();  // one of death does not
    Wait(1.6f);
    EXPECT_EQ(Dark().text->visibleCount, Dark().text->characterCount());
    TimeHelper::Continue();
    Wait(4.2f);
    EXPECT_EQ(Dark().text->text, "");
}
