#include "game/flow/BattleProcedure.h"

#include "engine/time/Profile.h"
#include "framework/core/events/Announce.h"
#include "framework/core/loading/Loading.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/Culture.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/data/SaveFileStore.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/UILoading.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/SaveStore.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/flow/NodeParent.h"

const BattleProcedure::Kind BattleProcedure::MainProcedure{
    GameMode::Main,
    {"SceneCtrl", "MonsterCtrl", "DangerMusic", "FaqiCtrl", "DropCtrl", "BulletCtrl", "PlayerCtrl",
     "GiftCtrl", "PropsCtrl", "TimelineCtrl", "LimitRewardCtrl", "AlchemyCtrl", "LotteryCtrl",
     "SpecialBuffCtrl", "MaterialScienceCtrl", "MonsterAtlasCtrl", "MapCtrl"},
    {{"SceneCtrl", "loadScene"},
     {"PropsCtrl", "loadPros"},
     {"FaqiCtrl", "loadFaqi"},
     {"PlayerCtrl", "loadPlayer"},
     {"BulletCtrl", "initBullet"},
     {"AlchemyCtrl", "initAlchemy"},
     {"GiftCtrl", "initGift"},
     {"PlayerCtrl", "bronPlayer"},
     {"LimitRewardCtrl", "loadLimit"},
     {"SceneCtrl", "LoadComplete"},
     {"PlayerCtrl", "bronAnim"},
     {"PlayerCtrl", "openGameUi"},
     {"MaterialScienceCtrl", "initMaterialScience"},
     {"MonsterAtlasCtrl", "initMonsterAtlas"},
     {"MapCtrl", "loadMainSignEvent"}},
    {{"PlayerCtrl", "endAction"}}};

const BattleProcedure::Kind BattleProcedure::BlackProcedure{
    GameMode::Black,
    {"Borrowed", "SceneCtrl", "BlackPlayerCtrl", "PropsCtrl", "GiftCtrl", "TimelineCtrl"},
    {{"SceneCtrl", "loadScene"},
     {"BlackPlayerCtrl", "loadPlayer"},
     {"BlackPlayerCtrl", "bronPlayer"},
     {"GiftCtrl", "initGift"},
     {"PropsCtrl", "loadPros"},
     {"SceneCtrl", "LoadComplete"},
     {"BlackPlayerCtrl", "bronAnim"},
     {"BlackPlayerCtrl", "openGameUi"}},
    {}};

// A step that fails is over, unless it had reported so before.
class BattleProcedure::GuardedStep : public IRunTime {
public:
    GuardedStep(BattleProcedure& level, std::string name, Pin<RunTimeAction> step)
        : level(&level), name(std::move(name)), step(std::move(step)) {}
    bool isComplete() const override { return step->isComplete(); }
    void Complete() override { step->Complete(); }
    void BeginAction() override {
        Pin<BattleProcedure> stays = level;
        int number = ++stays->stepCount;
        stays->stepName = name;
        stays->stepBegin = Time::unscaledSinceStart();
        if (!Guarded(name.c_str(), [this] { step->BeginAction(); }) && stays->stepCount == number)
            stays->NextAction();
    }

private:
    const Ref<BattleProcedure> level;
    const std::string name;
    const Pin<RunTimeAction> step;
};

std::vector<std::string> BattleProcedure::Missing() {
    std::vector<std::string> names;
    for (auto* kind : {&MainProcedure, &BlackProcedure}) {
        for (auto* system : kind->systems)
            if (!BattleSystems::Has(system)) names.push_back(system);
        for (auto* order : {&kind->start, &kind->result})
            for (auto& [system, step] : *order)
                if (!BattleSystems::Has(system, step)) names.push_back(std::string(system) + "." + step);
    }
    return names;
}

Pin<BattleProcedure> BattleProcedure::Create(const Ref<Mission>& mission) {
    for (auto* kind : {&MainProcedure, &BlackProcedure})
        if (kind->mode == mission->gameMode()) return New<BattleProcedure>(*kind, mission);
    return {};
}

BattleProcedure::BattleProcedure(const Kind& kind, const Ref<Mission>& mission, Callback<> callback)
    : kind(kind), mission(mission), callback(std::move(callback)) {
    for (auto* name : kind.systems)
        if (auto system = BattleSystems::Create(name)) AppendCtrl(system);
}

void BattleProcedure::RunMethod(const char* name, const std::function<void(IBattleEvent&)>& call) {
    auto systems = battleCtrl;
    for (auto& system : systems)
        Guarded((std::string(system->ClassName()) + "." + name).c_str(), [&] { call(*system); });
}

void BattleProcedure::BattlePrepare(EnterNodeType type) {
    enterType = type;
    RunMethod("BattlePrepare", [=](IBattleEvent& system) { system.BattlePrepare(type); });
}

void BattleProcedure::StartBattle(EnterNodeType type) {
    AnalyticsEvent::SendEvent(AnalyticsType::GameStart, "", true);
    Announce(Events::EnterBattle);
    RunMethod("StartBattle", [=](IBattleEvent& system) { system.StartBattle(type); });
    OnRestart(type);
}

void BattleProcedure::OnRestart(EnterNodeType type) {
    isResult = false;
    gameTime = 0;
    if (type != EnterNodeType::Restart)
        if (auto saved = SaveStore::Read(SaveKey::GameTime)) gameTime = ExtendUtil::ToFloat(*saved);
    currentNode = mission->editorData->GetFirstNode();
    RunMethod("OnRestart", [=](IBattleEvent& system) { system.OnRestart(type); });
    OnNodeEnter(*currentNode, type);
}

void BattleProcedure::OnNodeEnter(NodeBase& node, EnterNodeType type) {
    if (isResult) return;
    AnalyticsEvent::SendEvent(AnalyticsType::StartNode, node.name, true);
    Announce(Events::OnNodeEnter, Ref<NodeBase>(node));
    RunMethod("OnNodeEnter", [&](IBattleEvent& system) { system.OnNodeEnter(node, type); });
    bool isLater = type == EnterNodeType::NextNode || type == EnterNodeType::SkipNode;
    RunSteps(kind.start,
             [this, isLater] { isLater ? BattleController::Save() : OnStartFight(*currentNode); });
}

void BattleProcedure::OnStartFight(NodeBase& node) {
    RunMethod("OnStartFight", [&](IBattleEvent& system) { system.OnStartFight(node); });
    callback();
    isStartFight = true;
    if (std::exchange(savesLater, false)) BattleController::Save();
    BattleController::TrySendEvent(SendEventCondition::StartFight);
    // Whoever quit during the end sees it now.
    if (currentNode && currentNode->station == NodeStation::Complete) Hold([this] { OnTaskResult(true); });
}

void BattleProcedure::OnNodeExit(NodeBase& node) {
    RunMethod("OnNodeExit", [&](IBattleEvent& system) { system.OnNodeExit(node); });
}

void BattleProcedure::RunSteps(const std::vector<StepName>& order, std::function<void()> then) {
    finishAction->Clear();
    for (auto& [system, name] : order)
        for (auto& one : battleCtrl)
            if (std::string(one->ClassName()) == system)
                if (auto step = BattleSystems::Step(*one, name))
                    finishAction->Add(New<GuardedStep>(*this, std::string(system) + "." + name, step));
    finishAction->OnComplete([this] { isOver = true; });
    whenOver = std::move(then);
    isRunning = true;
    isOver = false;
    NextAction();
}

void BattleProcedure::NextAction() {
    if (!isRunning) return;
    Pin<BattleProcedure> stays(this);
    finishAction->NextAction();
    if (!std::exchange(isOver, false)) return;
    Guarded("end of the steps", std::exchange(whenOver, nullptr));
    isRunning = false;
    while (!isRunning && !held.empty()) {
        auto event = std::move(held.front());
        held.pop_front();
        event();
    }
}

bool BattleProcedure::Hold(std::function<void()> event) {
    if (isRunning) held.push_back(std::move(event));
    return isRunning;
}

void BattleProcedure::TryNextNode(PredicateType predicate, const std::vector<std::string>& args) {
    if (isResult || !currentNode) return;
    if (Hold([=, this] { TryNextNode(predicate, args); })) return;
    if (currentNode->IsFail(predicate, args)) return OnTaskResult(false);
    SkipNode(predicate, EnterNodeType::NextNode, args);
}

void BattleProcedure::SkipNode(PredicateType predicate, EnterNodeType nodeType,
                               const std::vector<std::string>& args) {
    if (isResult || !currentNode) return;
    if (Hold([=, this] { SkipNode(predicate, nodeType, args); })) return;
    auto next = currentNode->TryGetNextNode(predicate, args);
    if (!next) return;
    OnNodeExit(*currentNode);
    auto task = next.As<TaskNode>();
    if (!task) return OnTaskResult(true);
    task->RunningNode();
    currentNode = task;
    OnNodeEnter(*task, nodeType);
}

void BattleProcedure::OnPlayerDead() {
    RunMethod("OnPlayerDead", [](IBattleEvent& system) { system.OnPlayerDead(); });
}

void BattleProcedure::OnTaskResult(bool result) {
    if (isResult) return;
    BattleController::Save();
    // Whatever happens now, the level was won or can still be continued: the save of a won one goes only when
    // its end was seen.
    isResult = true;
    if (result) {
        mission->Complete(gameTime);
        AnalyticsEvent::SendEvent(AnalyticsType::GameEnd, "", true);
    }
    if (mode() == GameMode::Main && !result) SaveStore::DeleteFile(false);
    RunMethod("OnTaskResult", [=](IBattleEvent& system) { system.OnTaskResult(result); });
    RunSteps(kind.result, [result] {
        AudioManager::StopMusic();
        BattleController::ExitBattle(result ? OutGameStation::Win : OutGameStation::Fail);
    });
}

// While it begins, it would write over what it has not read yet.
void BattleProcedure::Save() {
    if (!isStartFight) return void(savesLater = true);
    for (auto& task : mission->editorData->TaskNodes()) SaveStore::Write(*task);
    AboveFlow::saveBag();
    SaveStore::Write(SaveKey::BattleMission, std::to_string(mission->dbData.ID), SaveKey::MissionGroup);
    SaveStore::Write(SaveKey::GameTime, Culture::Text(gameTime), SaveKey::MissionGroup);
    RunMethod("Save", [](IBattleEvent& system) { system.Save(); });
    SaveFileStore::Flush();
}

void BattleProcedure::OnUpdate() {
    WatchStep();
    if (canUpdate()) gameTime += TimeHelper::deltaTime();
    for (size_t i = 0; i < battleCtrl.size(); i++) {
        auto system = battleCtrl[i];
        Profile::Timer timer(system->ClassName());
        Guarded(system->ClassName(), [&] { system->OnUpdate(); });
    }
}

// Behind the loading screen nobody could do anything about a step that never ends.
void BattleProcedure::WatchStep() {
    constexpr double patience = 20;
    if (!isRunning || isResult || !Loading::isOpen(UILoading::uiLoading)) return;
    if (Time::unscaledSinceStart() - stepBegin < patience) return;
    Log::Error(stepName, " does not end: the level is left");
    isRunning = false;
    BattleController::ExitBattle(OutGameStation::Break);
}

void BattleProcedure::OnPause() {
    isPause = true;
    Announce(Events::OnPause);
    RunMethod("OnPause", [](IBattleEvent& system) { system.OnPause(); });
}

void BattleProcedure::OnContinue() {
    isPause = false;
    RunMethod("OnContinue", [](IBattleEvent& system) { system.OnContinue(); });
}

void BattleProcedure::ExitBattle(OutGameStation station) {
    RunMethod("ExitBattle", [=](IBattleEvent& system) { system.ExitBattle(station); });
    for (auto& system : battleCtrl) BattleSystems::DropSteps(*system);
    battleCtrl.clear();
    held.clear();
}
