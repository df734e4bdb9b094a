#pragma once

#include "game/flow/BattleSystems.h"
#include "game/flow/Mission.h"

// Runs one level: hands its life on to the battle systems, runs their start steps whenever a node is entered, moves
// through the mission's graph, and ends with a result. A kind of level is a list of systems and orders of their steps.
class BattleProcedure : public Object, public IBattleEvent {
public:
    // Made for the mission's mode; none when there is no such mode.
    static Pin<BattleProcedure> Create(const Ref<Mission>& mission);

    struct StepName {
        const char *system, *step;
    };
    struct Kind {
        GameMode mode;
        std::vector<const char*> systems;
        std::vector<StepName> start, result;
    };
    static const Kind Main, Black;

    BattleProcedure(const Kind& kind, const Ref<Mission>& mission, Callback<> callback = nullptr);

    const Kind& kind;
    const Ref<Mission> mission;
    std::vector<Pin<BattleSystem>> battleCtrl;
    std::vector<std::string> pauseList;
    Ref<TaskNode> currentNode;
    EnterNodeType enterType = EnterNodeType::Restart;
    bool isResult = false, isStartFight = false, isPause = false;
    float gameTime = 0;  // seconds of play

    GameMode mode() const { return kind.mode; }
    bool canUpdate() const { return !isResult && !isPause && isStartFight; }

    // A game event. While start steps run it waits for their end.
    void TryNextNode(PredicateType predicate, const std::vector<std::string>& args);
    void SkipNode(PredicateType predicate, EnterNodeType nodeType, const std::vector<std::string>& args);
    void NextAction();  // the running start or result step is over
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
    void RunMethod(const char* name, const std::function<void(IBattleEvent&)>& call);
    void Sort(const std::vector<StepName>& order);
    void AddAction(const StepName& name, const Pin<RunTimeAction>& step);
    void Run(std::function<void()> whenOver);

    struct Event {
        PredicateType predicate;
        std::vector<std::string> args;
        bool skip;
    };
    Pin<RunTimeSequence> finishAction = New<RunTimeSequence>();
    bool isRunning = false;   // start or result steps
    int steps = 0;            // begun so far
    double stepBegin = 0;     // in real time
    std::string stepName;
    std::vector<Event> waiting;
    const Callback<> callback;
    ServiceType service = ServiceType::None;
};
