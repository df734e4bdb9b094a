#pragma once

#include "game/flow/BattleSystems.h"
#include "game/flow/Mission.h"

// Runs one level: hands its life on to the battle systems, runs their start steps whenever a node is entered,
// moves through the mission's graph, and ends with a result.
class BattleProcedure : public Object, public IBattleEvent {
public:
    struct StepName {
        const char *system, *step;
    };
    // One for each way to play a level: its systems, and the orders of their start and result steps.
    struct Kind {
        GameMode mode;
        std::vector<const char*> systems;
        std::vector<StepName> start, result;
    };
    static const Kind MainProcedure, BlackProcedure;
    static std::vector<std::string> Missing();  // systems and steps that they name and no room has

    // For the mission's mode; none when there is no such mode.
    static Pin<BattleProcedure> Create(const Ref<Mission>& mission);
    BattleProcedure(const Kind& kind, const Ref<Mission>& mission, Callback<> callback = nullptr);

    const Kind& kind;
    Ref<Mission> mission;  // none where fights are only tried out
    std::vector<Pin<BattleSystem>> battleCtrl;
    std::vector<std::string> pauseList;
    Ref<TaskNode> currentNode;
    EnterNodeType enterType = EnterNodeType::Restart;
    bool isResult = false, isStartFight = false, isPause = false;
    float gameTime = 0;  // seconds of play

    GameMode mode() const { return kind.mode; }
    bool canUpdate() const { return !isResult && !isPause && isStartFight; }

    // Something happened in the level that may lose it or open the next node.
    void TryNextNode(PredicateType predicate, const std::vector<std::string>& args);
    void SkipNode(PredicateType predicate, EnterNodeType nodeType, const std::vector<std::string>& args);
    void NextAction();  // the step that runs is over
    void AppendCtrl(Pin<BattleSystem> system) { battleCtrl.push_back(std::move(system)); }

    bool ContainService(ServiceType type) const { return Has(service, type); }
    void AddGlobalService(ServiceType type) { service = service | type; }
    void RemoveGlobalService(ServiceType type) { service = service & ~type; }

    void BattlePrepare(EnterNodeType enterType) override;
    void StartBattle(EnterNodeType enterType) override;
    void OnRestart(EnterNodeType enterType) override;
    void OnNodeExit(NodeBase& node) override;
    void OnNodeEnter(NodeBase& node, EnterNodeType enterType) override;
    void OnStartFight(NodeBase& node) override;
    void OnPlayerDead() override;
    void OnTaskResult(bool result) override;
    void OnContinue() override;
    void OnPause() override;
    void ExitBattle(OutGameStation station) override;
    void Save() override;
    void OnUpdate() override;

private:
    class GuardedStep;
    void RunMethod(const char* name, const std::function<void(IBattleEvent&)>& call);
    void RunSteps(const std::vector<StepName>& order, std::function<void()> whenOver);
    void WatchStep();
    bool Hold(std::function<void()> event);

    Pin<RunTimeSequence> finishAction = New<RunTimeSequence>();
    std::function<void()> whenOver;
    bool isRunning = false, isOver = false;  // of the steps
    bool savesLater = false;                 // as soon as it stands
    int stepCount = 0;
    std::string stepName;
    double stepBegin = 0;  // in real time
    // Events of the level that came while steps ran: they are heard afterwards, or the steps would overlap.
    std::deque<std::function<void()>> held;

    const Callback<> callback;
    ServiceType service = ServiceType::None;
};
