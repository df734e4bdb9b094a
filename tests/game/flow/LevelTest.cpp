#include "FlowTest.h"
#include "engine/input/Devices.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/Renderer.h"
#include "framework/kit/AudioDataSO.h"
#include "framework/ui/BlackMaskChange.h"
#include "framework/ui/Setting.h"
#include "game/data/HttpCache.h"
#include "game/flow/AboveFlow.h"

TEST_F(FlowTest, ALevelBeginsStepByStepAndEndsInTheMenu) {
    Enter();
    EXPECT_EQ(Told(),
              "Prepare Start:Restart Restart Enter:One loadPlayer bronPlayer in-sight openGameUi Fight");
    EXPECT_EQ(World::activeScene().name, "Battle");
    EXPECT_TRUE(BattleController::GetCtrl<PlayerCtrl>());
    EXPECT_EQ(BattleController::currNode()->nodeParent->sceneObject().Path(), "BattleController/Node(Clone)");

    BattleController::TryNextNode(PredicateType::KillMonster, {"3"});
    EXPECT_EQ(Told(), "Leave:One Enter:Two Save");
    BattleController::TryNextNode(PredicateType::KillMonster, {"5"});
    EXPECT_EQ(Told(), "Leave:Two Save Won endAction Exit:Win");
    EXPECT_TRUE(Until(isInMenu));
    EXPECT_FALSE(BattleController::GetCtrl<PlayerCtrl>());
    EXPECT_FALSE(BattleController::ExitBattle(OutGameStation::Break));
    EXPECT_FALSE(SaveStore::hasSave());
    EXPECT_TRUE(Mission::Find(17001)->isComplete());
    EXPECT_TRUE(faults.empty()) << faults[0];
}

TEST_F(FlowTest, WhereThePlayerBeginsPassesOnWhatBecomesOfIt) {
    Write("Node.prefab", R"({"name": "Node", "NodeParent": {}, "PlayerCreator": {
        "eventSender": [
            {"eventConditionEditor": {"sendEventCondition": "StartFight"}, "sendEventID": [{"sendEventID": 5}]},
            {"eventConditionEditor": {"sendEventCondition": "Dead"}, "sendEventID": [{"sendEventID": 6}]}],
        "eventRecivers": [
            {"eventID": 5, "responseModels": [{"responseID": "flyFont", "args": ["begins"]}]},
            {"eventID": 6, "responseModels": [{"responseID": "flyFont", "args": ["falls"]}]}]}})");
    std::vector<std::string> told;
    EventCenter::Register(Events::piao, [&](std::string text) { told.push_back(text); });
    Enter();
    EXPECT_EQ(told, std::vector<std::string>{"begins"});
    BattleController::TrySendEvent(SendEventCondition::Dead);
    EXPECT_EQ(told.back(), "falls");
}

TEST_F(FlowTest, EventsOpenTheFirstNodeThatFitsThemExactly) {
    struct Case {
        PredicateType predicate;
        std::vector<std::string> args;
        std::string then;
    };
    for (auto& [predicate, args, then] : std::vector<Case>{{PredicateType::Intaractive, {"12"}, "Two"},
                                                           {PredicateType::AddStation, {"12", "On"}, "Other"},
                                                           {PredicateType::Intaractive, {"13"}, "One"},
                                                           {PredicateType::Intaractive, {"12", "On"}, "One"},
                                                           {PredicateType::AddStation, {"On", "12"}, "One"},
                                                           {PredicateType::AlwayFalse, {}, "One"}}) {
        Enter();
        BattleController::TryNextNode(predicate, args);
        EXPECT_EQ(Node(), then);
        BattleController::ExitBattle(OutGameStation::Break);
        ASSERT_TRUE(Until(isInMenu));
    }
    Enter();
    Told();
    BattleController::TryNextNode(PredicateType::RemoveStation, {"7", "On"});
    EXPECT_EQ(Told(), "Save Lost endAction Exit:Fail");
    EXPECT_FALSE(Mission::Find(17001)->isComplete());
}

TEST_F(FlowTest, EventsAndSavesWaitForTheStartSteps) {
    PlayerCtrl::onLoad = [] {
        BattleController::Save();
        BattleController::TryNextNode(PredicateType::KillMonster, {"3"});
        BattleController::SkipCurrNode();
        BattleController::NextFinishAction("");
    };
    Enter();
    EXPECT_EQ(Told(),
              "Prepare Start:Restart Restart Enter:One loadPlayer bronPlayer in-sight openGameUi Fight Save "
              "Leave:One Enter:Two Save Leave:Two Save Won endAction Exit:Win");
}

// He may have left while he fell dead.
TEST_F(FlowTest, WhatALevelChangesOfTheWholeGameEndsWithIt) {
    Enter();
    UIController::canPhysiceback(false);
    BlackMaskChange::Instance->Black();
    TimeHelper::SetTimeScale(0.2f, 0);
    Frames(5);
    BattleController::ExitBattle(OutGameStation::Break);
    ASSERT_TRUE(Until(isInMenu));
    EXPECT_TRUE(UIController::canPhysiceback());
    EXPECT_FALSE(BlackMaskChange::Instance->sceneObject().activeSelf());
    EXPECT_EQ(TimeHelper::timeScale(), 1);
}

TEST_F(FlowTest, AStepThatFailsNeverLeavesTheLoadingScreenUp) {
    PlayerCtrl::onLoad = [] { throw std::runtime_error("no body"); };
    Enter();
    EXPECT_EQ(Told(),
              "Prepare Start:Restart Restart Enter:One loadPlayer bronPlayer in-sight openGameUi Fight");
    BattleController::ExitBattle(OutGameStation::Break);
    ASSERT_TRUE(Until(isInMenu));

    PlayerCtrl::onLoad = [] {  // reports its end and fails then
        BattleController::NextFinishAction("");
        throw std::runtime_error("late");
    };
    Told();
    Enter();
    EXPECT_EQ(Told(),
              "Prepare Start:Restart Restart Enter:One loadPlayer bronPlayer in-sight openGameUi Fight");
    BattleController::ExitBattle(OutGameStation::Break);
    ASSERT_TRUE(Until(isInMenu));

    PlayerCtrl::onLoad = [] {};  // never ends
    BattleController::EnterBattle(Mission::Find(17001), EnterNodeType::Restart);
    Frames(10);
    EXPECT_TRUE(Loading::isOpen(UILoading::uiLoading));
    EXPECT_TRUE(Until(isInMenu));
    BattleController::NextFinishAction("");  // too late for anything

    Write("LevelEditor/17002.asset", "no graph");
    BattleController::EnterBattle(Mission::Find(17002), EnterNodeType::Restart);
    EXPECT_TRUE(Until(isInMenu, 5));
}

TEST_F(FlowTest, ALevelGoesOnThoughWhoHearsOfItFails) {
    auto fail = [](auto&&...) { throw std::runtime_error("deaf"); };
    EventCenter::Register(Events::EnterBattle, fail);
    EventCenter::Register(Events::OnNodeEnter, fail);
    EventCenter::Register(Events::LoadSceneEvent, fail);
    EventCenter::Register(Events::GamePause, fail);
    Enter();
    EXPECT_EQ(Told(),
              "Prepare Start:Restart Restart Enter:One loadPlayer bronPlayer in-sight openGameUi Fight");
    BattleController::GetCtrl<SceneCtrl>()->ChangeScene({"+A"}, [] { Note("A"); });
    EXPECT_TRUE(Until([] { return events == "A"; }, 3));
    BattleController::Pause("Note");
    BattleController::Continue("Note");
    EXPECT_EQ(Told(), "A Pause Continue");
}

TEST_F(FlowTest, ALevelGoesOnWhereItWasLeft) {
    Enter();
    BattleController::ctrlProcedure()->gameTime = 61.5f;
    BattleController::TryNextNode(PredicateType::KillMonster, {"3"});
    Frames(3);
    Quit();
    Run();
    ToMenu();
    EXPECT_EQ(SaveStore::Read(SaveKey::BattleMission), "17001");
    EXPECT_EQ(SaveStore::Read("node_1"), "Complete");
    EXPECT_EQ(SaveStore::Read("node_2"), "Running");
    Enter(EnterNodeType::FromSave);
    EXPECT_EQ(Node(), "Two");
    EXPECT_NEAR(BattleController::ctrlProcedure()->gameTime, 61.5f, 0.5f);
    BattleController::Save(SaveFlag::Loading);
    BattleController::ExitBattle(OutGameStation::Break);
    EXPECT_TRUE(Until([] { return !BattleController::ctrlProcedure(); }, 1));
    EXPECT_FALSE(Loading::isOpen(UILoading::uiLoading)) << "the saving screen stays over the menu";
    EXPECT_TRUE(Until(isInMenu));

    // Whoever quits during the end is shown it again.
    SaveStore::Write("node_2", "Complete", SaveKey::NodeGroup);
    Told();
    BattleController::EnterBattle(Mission::Find(17001), EnterNodeType::FromSave);
    ASSERT_TRUE(Until(isInMenu));
    EXPECT_TRUE(Told().ends_with("Fight Save Won endAction Exit:Win"));
    EXPECT_FALSE(SaveStore::hasSave());

    // A save that knows no node begins the level anew, and nothing stands there twice.
    SaveStore::Write("node_1", "what?", SaveKey::NodeGroup);
    Enter(EnterNodeType::FromSave);
    EXPECT_EQ(Node(), "One");
    EXPECT_LT(BattleController::ctrlProcedure()->gameTime, 1);
    EXPECT_EQ(BattleController::root()->sceneObject().GetComponentsInChildren<NodeParent>(true).size(), 1u);
}

TEST_F(FlowTest, WhoClosesTheGameKeepsWhatTheMenuWouldKeep) {
    bool isInScene = true;
    AboveFlow::isInScene = [&] { return isInScene; };
    auto close = [] {
        Told();
        Devices::Quit();
        Frames(1);
        return Told();
    };
    EXPECT_EQ(close(), "") << "in the menu";
    PlayerCtrl::onLoad = [] {};
    BattleController::EnterBattle(Mission::Find(17001), EnterNodeType::Restart);
    Until([] { return events.find("loadPlayer") != events.npos; });
    EXPECT_EQ(close(), "") << "while it loads";
    BattleController::NextFinishAction("loadPlayer");
    ASSERT_TRUE(Until(plays));
    EXPECT_EQ(close(), "") << "in a scene";
    isInScene = false;
    EXPECT_EQ(close(), "Pause Save");
    Loading::Open(UILoading::uiLoading, "Iap30101");
    EXPECT_EQ(close(), "Save") << "while an advertisement runs";
    Loading::Close(UILoading::uiLoading, "Iap30101");
    AboveFlow::isInScene = [] { return false; };
}

TEST_F(FlowTest, AGraphSaysWhatIsWrongWithIt) {
    Classes::Add<AudioDataSO>();
    Write("AudioData/AudioData.asset", R"({"class": "AudioDataSO"})");
    Graph(R"({"class": "TaskStart", "name": "Start", "outPort": ["A"]},
        {"class": "TaskNode", "name": "A", "id": 1, "outPort": ["B", "Nowhere"], "parentPrefab": "Node.prefab"},
        {"class": "TaskNode", "name": "B", "id": 1, "nodeSetting": {"bgm": "BGM_nothing", "loadScene": [{"sceneName": "*Scenes_9"}]}})");
    Enter(EnterNodeType::Restart);
    EXPECT_EQ(Node(), "A");
    for (std::string wrong :
         {"there is no scene \"Scenes_9\"", "there is no music \"BGM_nothing\"",
          "A leads to Nowhere, which is no node", "B has the id 1, and so has another stretch"})
        EXPECT_TRUE(std::ranges::any_of(faults, [&](auto& line) { return line.find(wrong) != line.npos; }))
            << wrong;
}

// Levels get new stretches, and lose some, while somebody is in the middle of them.
TEST_F(FlowTest, ANightOfAnOlderVersionGoesOnWhereItWas) {
    Graph(R"({"class": "TaskStart", "name": "Start", "outPort": ["A"]},
        {"class": "TaskNode", "name": "A", "id": 1, "outPort": ["B"], "parentPrefab": "Node.prefab"},
        {"class": "TaskNode", "name": "B", "id": 2, "outPort": ["C"]},
        {"class": "TaskNode", "name": "C", "id": 3, "outPort": ["D"]},
        {"class": "TaskNode", "name": "D", "id": 4, "outPort": ["End"]}, {"class": "TaskEnd", "name": "End"})");
    using Saved = std::map<int, const char*>;
    for (auto& [saved, goesOn] : std::vector<std::pair<Saved, const char*>>{
             {{{1, "Complete"}, {2, "Running"}}, "B"},                    // the same version
             {{{1, "Complete"}, {3, "Running"}}, "C"},                    // B came since
             {{{2, "Running"}, {3, "Locked"}}, "B"},                      // A came since
             {{{1, "Complete"}, {2, "Complete"}, {3, "Complete"}}, "D"},  // D came since, after the end
             {{{1, "Complete"}, {9, "Running"}}, "B"}}) {                 // where he is has gone
        SaveStore::DeleteFile(false);
        for (auto& [id, station] : saved)
            SaveStore::Write("node_" + std::to_string(id), station, SaveKey::NodeGroup);
        SaveStore::Write(SaveKey::GameTime, "61.5", SaveKey::MissionGroup);
        Enter(EnterNodeType::FromSave);
        EXPECT_EQ(Node(), goesOn);
        EXPECT_GT(BattleController::ctrlProcedure()->gameTime, 61) << "begun anew";
        EXPECT_EQ(BattleController::root()->sceneObject().GetComponentsInChildren<NodeParent>(true).size(),
                  1u);
        BattleController::ExitBattle(OutGameStation::Break);
        ASSERT_TRUE(Until(isInMenu));
    }
    EXPECT_EQ(faults, std::vector<std::string>());
}

TEST_F(FlowTest, TheGameStandsWhileAnybodyHoldsIt) {
    BattleController::Pause("Nobody");
    EXPECT_FALSE(TimeHelper::isPause());
    Enter();
    Told();
    UIController::Open("Pause", UITweenType::None);
    Frames(5);
    BattleController::Pause(PauseKey::Application);
    EXPECT_EQ(BattleController::pauseList(), (std::vector<std::string>{"Pause", PauseKey::Application}));
    EXPECT_EQ(Fps::minRenderInterval, 2);
    float time = BattleController::ctrlProcedure()->gameTime;
    Frames(10);
    EXPECT_EQ(BattleController::ctrlProcedure()->gameTime, time);
    BattleController::Continue("Pause");
    BattleController::Continue("Pause");
    EXPECT_TRUE(TimeHelper::isPause());
    BattleController::Continue(PauseKey::Application);
    EXPECT_EQ(Told(), "Pause Continue");
    EXPECT_EQ(Time::timeScale(), 1);

    HttpCache::screens.pauseBattle("waitHttp", true);  // as a request that the game has to wait for
    EXPECT_TRUE(TimeHelper::isPause());
    HttpCache::screens.pauseBattle("waitHttp", false);
    EXPECT_FALSE(TimeHelper::isPause());

    // Left from a screen that holds it: nothing of the pause reaches the menu.
    BattleController::Pause("BattleSettingUI");
    BattleController::ExitBattle(OutGameStation::Break);
    EXPECT_TRUE(Until(isInMenu));
    EXPECT_FALSE(TimeHelper::isPause());
    EXPECT_EQ(Fps::minRenderInterval, 1);
    EXPECT_EQ(Time::timeScale(), 1);
}

TEST_F(FlowTest, ScenesChangeOneAfterAnother) {
    Enter();
    auto scenes = BattleController::GetCtrl<SceneCtrl>();
    auto has = [](const char* name) { return World::FindScene(name) != nullptr; };
    scenes->ChangeScene({"+A"}, [&] { Note(has("A") && scenes->isLoad ? "A" : "?"); });
    scenes->ChangeScene({"+*B", "-A", "B"}, [&] { Note(has("B") && !has("A") ? "B" : "?"); });
    scenes->ChangeScene({"+Missing", "-B", "-B"}, [&] { Note(!has("B") ? "none" : "?"); });
    Told();
    Until([&] { return events == "A B none"; }, 3);
    EXPECT_EQ(Told(), "A B none");
    EXPECT_TRUE(scenes->currScene.empty());
    EXPECT_EQ(World::activeScene().name, "Battle");
}

TEST_F(FlowTest, AnotherPlacesAirComesLittleByLittle) {
    for (auto* one : {"Dim", "Thick"})
        Write(std::string("Scenes/") + one + ".scene",
              std::string(R"({"objects": [{"Atmosphere": {"fogEverywhere": )") +
                  (*one == 'D' ? "0.1" : "0.3") + "}}]}");
    Enter();
    auto scenes = BattleController::GetCtrl<SceneCtrl>();
    auto change = [&](const char* to) {
        scenes->ChangeScene({to});
        Until([&] { return !scenes->isLoad; }, 3);
        return Atmosphere::current().fogEverywhere;
    };
    change("+*Dim");
    Frames(90);
    EXPECT_FLOAT_EQ(Atmosphere::current().fogEverywhere, 0.1f);
    EXPECT_LT(change("+*Thick"), 0.2f);
    Frames(5);
    change("+*Dim");  // turned back halfway: both keep their own
    Frames(90);
    EXPECT_FLOAT_EQ(Atmosphere::current().fogEverywhere, 0.1f);
    change("+*Thick");
    Frames(90);
    EXPECT_FLOAT_EQ(Atmosphere::current().fogEverywhere, 0.3f);
}

TEST_F(FlowTest, AirChangesAsAWhole) {
    Enter();
    auto& air = SceneObject::Create("Night").AddComponent<Atmosphere>();
    auto scenes = BattleController::GetCtrl<SceneCtrl>();
    auto node = BattleController::currNode();
    fogSetting near, thick;
    near.Start = 4, near.End = 30;
    thick.fogMode = FogMode::Exponential, thick.density = 0.2f;
    node->nodeSetting.frog = {near, thick};
    scenes->SwitchFog(node, 0, 1);
    Frames(60);
    EXPECT_EQ(air.fogFrom, 4);
    EXPECT_EQ(air.fogTo, 30);
    EXPECT_EQ(air.fogEverywhere, 0);
    scenes->SwitchFog(node, 1, 1);
    Frames(60);
    EXPECT_EQ(air.fogTo, 0);
    EXPECT_FLOAT_EQ(air.fogEverywhere, 0.2f);

    Write("Mat/Blood.asset", R"({"class": "MatLoader", "material": "Materials/Blood.asset"})");
    Write("Materials/Blood.asset", R"({"class": "NightSky", "moonColor": "#FF0000", "moonRadius": 0.3})");
    scenes->SwitchSkyBox("Blood");
    Frames(3);
    EXPECT_EQ(air.moonColor.g, 0);
    EXPECT_FLOAT_EQ(air.moonRadius, 0.3f);
    scenes->SwitchSkyBox("Missing");
    Frames(3);
    EXPECT_FLOAT_EQ(air.moonRadius, 0.3f);
    scenes->SwitchSkyBox("");
    EXPECT_EQ(air.moonRadius, 0);
}
