#include "FrontTest.h"
#include "framework/ui/Bindings.h"
#include "framework/ui/ScreenTemplates.h"
#include "game/flow/AboveFlow.h"
#include "game/progression/AdsWait.h"
#include "game/progression/Commercialize.h"
#include "game/screens/MainUI.h"
#include "game/screens/NewDifficulty.h"

struct MenuTest : FrontTest {
    MenuTest() { Bindings::Add<AdsWait>(); }
    void SetUp() override {
        FrontTest::SetUp();
        ToMenu();
    }
    void PassOpening() {
        ASSERT_TRUE(Until([] { return Top() == "OpenAppUI"; }));
        UIController::currentUI()->viewBase()->model.args[0].As<Callback<>>()();
    }
    void ToMenu() {
        PassOpening();
        ASSERT_TRUE(Until([] { return Top() == "MainUI" && !UIController::isBusy(); }));
    }
    static MainUI& Menu() { return *View<MainUI>(); }
    static void Journey(const std::string& mission) {  // there is one to continue
        SaveStore::Write(SaveKey::BattleMission, mission, SaveKey::MissionGroup);
        SaveFileStore::Flush();
        Frames(2);
        Menu().Refresh({});
    }
    static bool Shows(const Ref<MenuSlip>& slip) { return slip->sceneObject().activeSelf(); }
};

TEST_F(MenuTest, ItsTemplatesFitTheirClasses) {
    for (std::string name : {"OpenAppUI", "AgeTipPopup", "MainUI"})
        for (auto& fault : ScreenTemplates::Check("UI/" + name + "/" + name + ".prefab"))
            ADD_FAILURE() << fault;
}

TEST_F(MenuTest, OnlyAJourneyThatExistsCanBeContinued) {
    EXPECT_FALSE(Shows(Menu().continueBtn));
    EXPECT_TRUE(Menu().newgameBtn->isLit());
    Journey("17001");
    EXPECT_TRUE(Shows(Menu().continueBtn));
    EXPECT_FALSE(Menu().newgameBtn->isLit());
    EXPECT_EQ(Menu().act->text->text, Mission::Find(17001)->GetText(Mission::Title));
    Journey("99999");
    EXPECT_FALSE(Shows(Menu().continueBtn));
}

TEST_F(MenuTest, TheFirstGameBeginsWithItsStoryAndLaterOnesInTheList) {
    Menu().newgameBtn->Click();
    ASSERT_TRUE(Until(
        [] { return World::FindComponent<FirstGameTimeline>() && !Loading::isOpen(UILoading::uiLoading); }));
    Quit();  // who closes the window meanwhile hasn't seen it
    Run();
    ToMenu();
    EXPECT_FALSE(LocalFileMgr::ContainKey("UITimeline"));
    Menu().newgameBtn->Click();
    ASSERT_TRUE(Until(
        [] { return World::FindComponent<FirstGameTimeline>() && !Loading::isOpen(UILoading::uiLoading); }));
    EXPECT_FALSE(UIController::canPhysiceback());
    EXPECT_FALSE(LocalFileMgr::ContainKey("UITimeline"));
    ASSERT_TRUE(Until([] {
        return BattleController::missionId() == 17001 && BattleController::ctrlProcedure()->isStartFight;
    }));
    EXPECT_TRUE(UIController::canPhysiceback());
    EXPECT_TRUE(LocalFileMgr::ContainKey("UITimeline"));

    Quit();
    Run();
    ToMenu();
    Menu().newgameBtn->Click();
    EXPECT_TRUE(Menu().levelPanel->activeSelf());
    EXPECT_EQ(BattleController::missionId(), 0);
}

TEST_F(MenuTest, WhoHasWonANightChoosesAlsoWhenTheOpeningIsForgotten) {
    Mission::Find(17001)->Complete(60);
    Menu().newgameBtn->Click();
    EXPECT_TRUE(Menu().levelPanel->activeSelf());
    EXPECT_FALSE(Loading::isOpen(UILoading::uiLoading));
}

TEST_F(MenuTest, ANewRoadIsToldOnceWhateverCameBetween) {
    Mission::Find(17001)->Complete(60);
    auto isTold = [this] {
        Quit();  // on the page of the result
        Run();
        PassOpening();
        return Until([] { return Top() == "NewDifficulty"; }, 1);
    };
    EXPECT_TRUE(isTold());
    EXPECT_FALSE(isTold());
}

// Only what has to be watched first is confirmed by a second card.
TEST_F(MenuTest, WhatIsFreeIsToldOnce) {
    AboveFlow::getRewardBag = [](int id) { return Pin<IRewardObject>(Commercialize::GetRewardBag(id)); };
    auto &watched = *Mission::Find(17002), &free = *Mission::Find(17003);
    watched.Unlocked(false), free.Unlocked(false);  // both while he was away
    Menu().Refresh({});
    auto isTold = [](const std::string& words) {
        auto isThere = [] { return Top() == "NewDifficulty" && !UIController::isBusy(); };
        return Until([&] { return isThere() && View<NewDifficulty>()->words->text == words; }, 3);
    };
    ASSERT_TRUE(isTold(""));
    View<NewDifficulty>()->back->Click();
    ASSERT_TRUE(isTold(free.GetText(Mission::unlockDes)));
    View<NewDifficulty>()->button->Click();
    ASSERT_TRUE(Until([] { return Top() == "MainUI" && !UIController::isBusy(); }, 3));
    EXPECT_EQ(Question(), "");
    EXPECT_EQ(watched.station(), CommonStation::Unlocked);
    EXPECT_EQ(free.station(), CommonStation::Running);
    AboveFlow::getRewardBag = [](int) { return Pin<IRewardObject>(); };
}

TEST_F(MenuTest, ItsSceneHoldsTheOpeningForWhoeverAsks) {
    bool isOver = false;
    ASSERT_TRUE(UISceneCtrl::Instance);
    UISceneCtrl::Instance->PlayTimeline([&] { isOver = true; });
    Frames(20);
    EXPECT_TRUE(UISceneCtrl::Instance->sceneCamera);
    EXPECT_FALSE(isOver);
    EXPECT_TRUE(Until([&] { return isOver; }, 15));
}

TEST_F(MenuTest, TheOtherLanguageIsOnePressAway) {
    auto label = Menu().languageBtn->sceneObject().GetComponentInChildren<Text>();
    for (auto& [language, other] : {std::pair{Language::Chinese, "English"},
                                    {Language::English, "中文"},
                                    {Language::Chinese, "English"}}) {
        EXPECT_EQ(Language::currentLanguage(), language);
        EXPECT_EQ(label->text, other);
        Menu().languageBtn->Click();
        Frames(2);
    }
}

TEST_F(MenuTest, NothingIsGivenUpWithoutAYes) {
    Journey("17001");
    Menu().ShowLevels();
    auto levels = Menu().levelPanel->GetComponent<MainUILevel>();
    auto start = levels->levelItems[0]->startBtn;
    for (auto& begin :
         std::vector<std::function<void()>>{[&] { start->Click(); }, [&] { Menu().ClickNewGame(); }}) {
        begin();  // the level's own button, and the story of the first game
        EXPECT_EQ(Question(), Language::GetContent("1809"));
        Answer(0);
        EXPECT_TRUE(SaveStore::hasSave());
        EXPECT_EQ(BattleController::missionId(), 0);
    }
    start->Click();
    Answer(1);
    EXPECT_FALSE(SaveStore::hasSave());
    EXPECT_EQ(BattleController::missionId(), 17001);
}

TEST_F(MenuTest, LevelsTellHowFarOneIs) {
    Menu().ShowLevels();
    auto levels = Menu().levelPanel->GetComponent<MainUILevel>();
    auto &first = *levels->levelItems[0], &second = *levels->levelItems[1];
    auto showsTime = [&] { return first.time->sceneObject().parent()->activeSelf(); };
    EXPECT_FALSE(showsTime());
    levels->levelItems[2]->lockTipBtn->Click();
    EXPECT_EQ(Question(), Language::GetContent("1823"));
    Answer(0);

    for (auto& [time, shown] :
         std::vector<std::pair<float, std::string>>{{3725, "1小时2分5秒"}, {59, "0分59秒"}}) {
        Mission::Find(17001)->Complete(time);
        first.Show();
        EXPECT_TRUE(showsTime());
        EXPECT_EQ(first.time->text, shown);
    }

    second.Show();  // opened by the first one's end, still to be unlocked
    EXPECT_TRUE(second.unlockBtn->sceneObject().activeSelf());
    EXPECT_FALSE(second.unlockBtn->transform().Find("AdsWait")->sceneObject().activeSelf())
        << "there is nothing to watch";
    EXPECT_FALSE(second.startBtn->sceneObject().activeSelf());
    second.unlockBtn->Click();
    EXPECT_FALSE(second.unlockBtn->sceneObject().activeSelf());
    EXPECT_TRUE(second.startBtn->sceneObject().activeSelf());
    EXPECT_EQ(second.mission->station(), CommonStation::Running);
    EXPECT_TRUE(second.selectObj->activeSelf()) << "one can set out at once";

    first.btn->Click(), second.btn->Click();
    EXPECT_TRUE(second.selectObj->activeSelf());
    Menu().BackBtn();
    Menu().ShowLevels();
    EXPECT_TRUE(second.selectObj->activeSelf()) << "it begins with the one that comes next";
    EXPECT_FALSE(first.selectObj->activeSelf());
}

TEST_F(MenuTest, TheBackKeyLeavesStepByStep) {
    Menu().ShowLevels();
    Frames(2);
    PressBack();
    EXPECT_FALSE(Menu().levelPanel->activeSelf());
    EXPECT_EQ(Question(), "");
    PressBack();
    EXPECT_EQ(Question(), Language::GetContent("1806"));
    PressBack();
    EXPECT_EQ(Question(), "") << "it takes a question back";
    PressBack();
    Answer(1);
    EXPECT_TRUE(HasQuit());
}

TEST_F(MenuTest, ClearedDataIsGoneAndOnlyQuittingIsLeft) {
    Journey("17001");
    LocalFileMgr::SetInt("UITimeline", 1);
    Menu().OnClearData();
    EXPECT_EQ(Question(), Language::GetContent("1817"));
    Answer(1);
    EXPECT_EQ(Question(), Language::GetContent("1818"));
    EXPECT_FALSE(UIController::canPhysiceback());
    EXPECT_FALSE(SaveStore::hasSave());
    EXPECT_FALSE(std::filesystem::exists(folder / "Data.db"));
    Answer(0);
    EXPECT_TRUE(HasQuit());
    Quit();
    Run();
    ToMenu();
    EXPECT_FALSE(LocalFileMgr::ContainKey("UITimeline"));
    EXPECT_FALSE(Shows(Menu().continueBtn));
}
