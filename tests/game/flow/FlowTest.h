#pragma once

#include <fstream>

#include "../GameTest.h"
#include "framework/core/loading/Loading.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/ui/UILoading.h"
#include "framework/ui/UIViewBase.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"
#include "game/flow/GamePlay.h"
#include "game/flow/NodeParent.h"
#include "game/flow/SceneCtrl.h"

// Whatever happens, in the order in which it happens.
inline std::string events;
inline void Note(const std::string& event) {
    events += (events.empty() ? "" : " ") + event;
}
inline std::string Told() {
    return std::exchange(events, "");
}

// A system that tells what it hears, and whose steps do what a test asks for.
class PlayerCtrl : public BattleSystem {
    LAMPLIT_OBJECT(PlayerCtrl, (BattleSystem), loadPlayer, bronPlayer, openGameUi, endAction)

public:
    Pin<RunTimeAction> loadPlayer, bronPlayer, openGameUi, endAction;
    static inline std::function<void()> onLoad;  // instead of ending at once

    void BattlePrepare(EnterNodeType) override { Note("Prepare"); }
    void StartBattle(EnterNodeType type) override {
        Note("Start:" + EnumName(type));
        loadPlayer = Step(&PlayerCtrl::LoadPlayer);
        openGameUi = Step(&PlayerCtrl::OpenGameUi);
    }
    void OnRestart(EnterNodeType) override { Note("Restart"); }
    void OnNodeEnter(NodeBase& node, EnterNodeType type) override {
        Note("Enter:" + node.name);
        if (type == EnterNodeType::Restart || type == EnterNodeType::FromSave)
            bronPlayer = Step(&PlayerCtrl::BronPlayer);
    }
    void OnNodeExit(NodeBase& node) override { Note("Leave:" + node.name); }
    void OnStartFight(NodeBase&) override { Note("Fight"); }
    void OnTaskResult(bool result) override {
        Note(result ? "Won" : "Lost");
        endAction = Step(&PlayerCtrl::End);
    }
    void OnPause() override { Note("Pause"); }
    void OnContinue() override { Note("Continue"); }
    void ExitBattle(OutGameStation station) override { Note("Exit:" + EnumName(station)); }
    void Save() override { Note("Save"); }

private:
    void Over(const char* step) { Note(step), BattleController::NextFinishAction(step); }
    void LoadPlayer() {
        loadPlayer = nullptr;
        Note("loadPlayer");
        onLoad ? onLoad() : BattleController::NextFinishAction("loadPlayer");
    }
    void BronPlayer() { bronPlayer = nullptr, Over("bronPlayer"); }
    void OpenGameUi() {
        openGameUi = nullptr;
        Note(Loading::isOpen(UILoading::uiLoading) ? "behind-the-loading-screen" : "in-sight");
        Over("openGameUi");
    }
    void End() { endAction = nullptr, Over("endAction"); }
};

// The game up to its menu, over a small mission 17001 and the player of above.
struct FlowTest : GameTest {
    std::vector<std::string> faults;
    LogListener listener = LogListener::ErrorsInto(faults);

    void SetUp() override {
        Assets::AddRoot(folder);
        Write(
            "Scenes/Start.scene",
            R"({"objects": [{"name": "GamePlay", "GamePlay": {"GMUI": false, "dontDestroy": ["/GamePlay", "/UIRoot"]},
            "children": [{"name": "PoolRoot"}]}, {"template": "UI/UIRoot.prefab"}]})");
        Write(
            "Scenes/Battle.scene",
            R"({"objects": [{"name": "BattleController", "children": [{"name": "HeroRoot"}, {"name": "TimelineRoot"}]}]})");
        for (std::string name : {"UIScene", "A", "B"})
            Write("Scenes/" + name + ".scene", R"({"objects": [{"name": ")" + name + R"("}]})");
        for (std::string name : {"OpenAppUI", "MainUI", "Pause", "Note"})
            Write("UI/" + name + "/" + name + ".prefab", R"({"rect": {}, "UIViewBase": {}})");
        Graph(R"({"class": "TaskStart", "name": "Start", "outPort": ["One"]},
            {"class": "TaskNode", "name": "One", "id": 1, "outPort": ["Two", "Other"], "parentPrefab": "Node.prefab",
             "failPredicate": {"enterPredicate": [{"predicate": "RemoveStation", "arg": ["7", "On"]}]}},
            {"class": "TaskNode", "name": "Two", "id": 2, "outPort": ["End"],
             "successPredicate": {"enterPredicate": [{"predicate": "Intaractive", "arg": ["12"]}, {"predicate": "KillMonster", "arg": ["3"]}]}},
            {"class": "TaskNode", "name": "Other", "id": 3,
             "successPredicate": {"enterPredicate": [{"predicate": "Intaractive", "arg": ["12"]}, {"predicate": "AddStation", "arg": ["12", "On"]}]}},
            {"class": "TaskEnd", "name": "End", "taskPredicate": {"enterPredicate": [{"predicate": "KillMonster", "arg": ["5"]}]}})");
        Write("Node.prefab",
              R"({"name": "Node", "NodeParent": {}, "children": [{"name": "Begin", "PlayerCreator": {}}]})");
        Run();
        ToMenu();
    }
    void TearDown() override {
        GameTest::TearDown();
        PlayerCtrl::onLoad = nullptr;
        Told();
    }

    void Run(const std::string& data = "data") {
        options.data = folder / data;
        GameTest::Run("Start", {[] { BattleSystems::Add<PlayerCtrl>(); }});
    }
    // The opening pages are over.
    void ToMenu() {
        ASSERT_TRUE(Until([] { return Top() == "OpenAppUI"; }));
        UIController::currentUI()->viewBase()->model.args[0].As<Callback<>>()();
        ASSERT_TRUE(Until([] { return Top() == "MainUI" && !Loading::isOpen(UILoading::uiLoading); }));
        Frames(20);
        Told();
        faults.clear();
    }
    void Enter(EnterNodeType type = EnterNodeType::Restart) {
        BattleController::EnterBattle(Mission::Find(17001), type);
        Until([] { return plays(); });
    }

    void Write(const std::string& name, const std::string& text) { folder.Write(name, text); }
    void Graph(const std::string& nodes) {
        Write("LevelEditor/17001.asset", R"({"class": "MissionGraph", "nodes": [)" + nodes + "]}");
    }

    static bool plays() {
        return BattleController::ctrlProcedure() && BattleController::ctrlProcedure()->isStartFight;
    }
    static bool isInMenu() {
        return !BattleController::ctrlProcedure() && Top() == "MainUI" &&
               !Loading::isOpen(UILoading::uiLoading);
    }
    static std::string Node() {
        auto node = BattleController::currNode();
        return node ? node->name : "";
    }
};
