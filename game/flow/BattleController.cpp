#include "game/flow/BattleController.h"

#include "framework/core/events/Announce.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/GameScene.h"
#include "framework/core/loading/Loading.h"
#include "framework/core/objects/Group.h"
#include "framework/core/objects/Match.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "framework/kit/RenderFeatures.h"
#include "framework/ui/BlackMaskChange.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/Setting.h"
#include "framework/ui/UIController.h"
#include "framework/ui/UILoading.h"
#include "game/data/AnalyticsCustom.h"
#include "game/data/SaveStore.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/PlayerCreator.h"
#include "game/flow/TapAid.h"

void BattleController::EnterBattle(const Ref<Mission>& mission, EnterNodeType type) {
    if (procedure) return;
    procedure = BattleProcedure::Create(mission);
    if (!procedure) return Log::Error("mission ", mission->dbData.ID, " has no mode that could be played");
    Args told;  // how to fight is of no use where nobody does
    if (procedure->mode() == GameMode::Black) told = {Language::GetContent("4018")};
    Loading::Open(UILoading::uiLoading, LoadingKey::EnterBattle, told);
    TimeHelper::ResetTimeScale();
    // Entries of an earlier run that are still in memory belong to nobody now.
    if (type == EnterNodeType::Restart && procedure->mode() == GameMode::Main) SaveStore::DeleteFile(false);
    mission->PlayingMission(false);
    AudioManager::StopMusic();
    AboveFlow::initBagMatch();
    TimeHelper::ChangeBattleScene();
    UIController::ClearStack(true, true);
    WaitBehindScreens();
    procedure->BattlePrepare(type);
    GameScene::Load("Battle", [type, entering = procedure] {
        if (entering != procedure || isLeaving) return;
        if (!GameScene::IsLoaded("Battle")) return GiveUp("there is no battle scene");
        LoadGraph(type);
    });
}

void BattleController::LoadGraph(EnterNodeType type) {
    procedure->mission->LoadEditor(type, [type, entering = procedure](const Pin<MissionGraph>& graph) {
        if (entering != procedure || isLeaving) return;
        if (!graph) return GiveUp("its graph could not be loaded");
        if (graph->GetFirstNode()) return procedure->StartBattle(type);
        if (type != EnterNodeType::FromSave) return GiveUp("no node of it is left to play");
        Log::Error("the save of mission ", missionId(), " tells no node to go on from: it begins anew");
        SaveStore::DeleteFile(false);
        procedure->BattlePrepare(EnterNodeType::Restart);
        LoadGraph(EnterNodeType::Restart);
    });
}

BattleProcedure& BattleController::Practise(const std::vector<std::string>& systems) {
    static const BattleProcedure::Kind kind{GameMode::Main, {}, {}, {}};
    procedure = New<BattleProcedure>(kind, Ref<Mission>());
    for (auto& name : systems)
        if (auto system = BattleSystems::Create(name)) procedure->AppendCtrl(system);
    procedure->isStartFight = true;
    WaitBehindScreens();
    procedure->BattlePrepare(EnterNodeType::Restart);
    return *procedure;
}

void BattleController::GiveUp(const char* why) {
    Log::Error("mission ", missionId(), " is left: ", why);
    ExitBattle(OutGameStation::Break);
}

// What a level changes of the whole game. Nobody of it is left who could change that again.
void BattleController::Restore() {
    TimeHelper::ResetTimeScale();
    UIController::canPhysiceback(true);
    if (auto& looks = RenderData::current) looks->ShowLiving();
    if (auto& darkness = BlackMaskChange::Instance) darkness->Close(0);
}

bool BattleController::ExitBattle(OutGameStation station) {
    if (!procedure || !procedure->mission) return false;
    if (std::exchange(isLeaving, true)) return true;
    if (auto analytics = AnalyticsCustom::Instance()) analytics->ExitGame();
    Loading::Open(UILoading::uiLoading, LoadingKey::ExitBattle);
    if (CommonPopup::isPopup) CommonPopup::Close();  // what it asks concerns this level
    auto keys = procedure->pauseList;
    for (auto& key : keys) Continue(key);
    TimeHelper::ChangeBattleScene();
    UIController::ClearStack(true, true);
    AudioManager::UseListener(true);
    Group::ChangeBattleScene();
    Match::ClearAll();
    procedure->ExitBattle(station);
    GameScene::Load("UIScene", []() -> Method {
        // While the level's last things go, which takes long, nothing moves on the screen yet.
        co_await Async::WaitForEndOfFrame();
        // The last words of a finished level's systems must not look like one to continue.
        if (procedure->isResult && procedure->mode() == GameMode::Main) SaveStore::DeleteFile(false);
        procedure = nullptr;
        isLeaving = false;
        Restore();
        UIController::Open(ScreenName::MainUI, UITweenType::Fade);
        Loading::CloseAll(UILoading::uiLoading);  // also of what the level was in the middle of
    });
    return true;
}

void BattleController::WaitBehindScreens() {
    EventCenter::Register(Events::UIOpenStart, &OnOpenUI);
    EventCenter::Register(Events::UICloseStart, &OnCloseUI);
    CommonPopup::onPopup = [](bool shown) {
        shown ? Pause(PauseKey::CommonPopup) : Continue(PauseKey::CommonPopup);
    };
}

void BattleController::OnOpenUI(const std::string& name) {
    if (name != ScreenName::GameUI && name != ScreenName::BlackGameUI && name != ScreenName::DeadPopUI)
        Pause(name);
}

void BattleController::OnCloseUI(const std::string& name) {
    if (name != ScreenName::GameUI) Continue(name);
}

void BattleController::Pause(const std::string& key) {
    if (!procedure || isLeaving) return;  // who left would take the pause along
    auto& keys = procedure->pauseList;
    if (std::find(keys.begin(), keys.end(), key) != keys.end()) return;
    keys.push_back(key);
    if (TimeHelper::isPause() || keys.size() != 1) return;
    TimeHelper::Pause();
    Fps::ChangeRenderInterval(2);
    Announce(Events::GamePause, true);
    procedure->OnPause();
}

void BattleController::Continue(const std::string& key) {
    if (!procedure || !std::erase(procedure->pauseList, key)) return;
    if (!procedure->pauseList.empty() || !TimeHelper::isPause()) return;
    TimeHelper::Continue();
    Fps::ChangeRenderInterval(1);
    Announce(Events::GamePause, false);
    procedure->OnContinue();
}

const std::vector<std::string>& BattleController::pauseList() {
    static const std::vector<std::string> none;
    return procedure ? procedure->pauseList : none;
}

void BattleController::Save(SaveFlag flag) {
    if (procedure && procedure->mission) {
        if (procedure->isResult || procedure->mode() == GameMode::Black) return;
        procedure->Save();
    }
    if (Has(flag, SaveFlag::Loading)) ShowSaving();
}

Method BattleController::ShowSaving() {
    Loading::Open(UILoading::uiLoading, LoadingKey::Save,
                  {Language::GetContent("2309"), Language::GetContent("2310")});
    co_await Async::WaitforSecondsRealTime(2);
    Loading::Close(UILoading::uiLoading, LoadingKey::Save);
}

void BattleController::NextFinishAction(const std::string&) {
    if (procedure) procedure->NextAction();
}

void BattleController::TryNextNode(PredicateType predicate, const std::vector<std::string>& args) {
    if (procedure) procedure->TryNextNode(predicate, args);
}

void BattleController::TrySendEvent(SendEventCondition condition) {
    auto node = currNode();
    if (auto start = node ? node->playerCreator() : Ref<PlayerCreator>()) start->TrySendEvent(condition);
}

void BattleController::SkipCurrNode() {
    if (procedure) procedure->SkipNode(PredicateType::AlwayTrue, EnterNodeType::SkipNode, {});
}

void BattleController::OnUpdate() {
    if (procedure) Pin(procedure)->OnUpdate();
    TapAid::Update();
}

Ref<TaskNode> BattleController::GetNode(int id) {
    return procedure && procedure->mission && procedure->mission->editorData
               ? procedure->mission->editorData->GetNode(id)
               : Ref<TaskNode>();
}

Ref<TaskNode> BattleController::currNode() {
    return procedure ? procedure->currentNode : Ref<TaskNode>();
}
Ref<Mission> BattleController::GetCurMission() {
    return procedure ? procedure->mission : Ref<Mission>();
}
int BattleController::missionId() {
    return procedure && procedure->mission ? procedure->mission->dbData.ID : 0;
}

const char* BattleController::screen() {
    bool isBlack = procedure && procedure->mode() == GameMode::Black;
    return isBlack ? ScreenName::BlackGameUI : ScreenName::GameUI;
}

// Looked up again after each scene load.
static Ref<Transform> Cached(Ref<Transform>& place, const char* path) {
    if (!place)
        if (auto object = World::Find(path)) place = object->transform();
    return place;
}

Ref<Transform> BattleController::root() {
    static Ref<Transform> place;
    return Cached(place, "BattleController");
}
Ref<Transform> BattleController::heroRoot() {
    static Ref<Transform> place;
    return Cached(place, "BattleController/HeroRoot");
}
Ref<Transform> BattleController::timelineRoot() {
    static Ref<Transform> place;
    return Cached(place, "BattleController/TimelineRoot");
}

void BattleController::Clear() {
    procedure = nullptr;
    isLeaving = false;
}
