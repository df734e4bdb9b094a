#include "game/flow/GamePlay.h"

#include "engine/input/Input.h"
#include "engine/loop/Stage.h"
#include "engine/loop/State.h"
#include "engine/math/Random.h"
#include "engine/platform/Device.h"
#include "engine/time/Time.h"
#include "framework/core/loading/GameScene.h"
#include "framework/core/loading/Loading.h"
#include "framework/core/loading/SpriteLoader.h"
#include "framework/core/run/Above.h"
#include "framework/core/run/DeveloperAids.h"
#include "framework/core/run/ScreenOrientationListener.h"
#include "framework/core/run/SystemUpdate.h"
#include "framework/core/waits/Async.h"
#include "framework/data/PlayerInfo.h"
#include "framework/data/SDKManager.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/Setting.h"
#include "framework/ui/UIController.h"
#include "framework/ui/UILoading.h"
#include "game/data/AnalyticsCustom.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveStore.h"
#include "game/data/SaveTables.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/flow/BattleProcedure.h"
#include "game/flow/GameInfo.h"

struct StartStep {
    const char* name;
    GamePlay::Step step = nullptr;
};

// The steps of the start in their order. Those without an operation live in rooms above.
static std::vector<StartStep>& StartSteps() {
    static std::vector<StartStep> steps{
        {"AudioManager", AudioManager::Init},
        {"Setting", Setting::Init},
        {"DataMgr", [](auto& process) { DataMgr::Instance().Init(process); }},
        {"PlayerInfo", PlayerInfo::Init},
        {"Language", Language::Init},
        {"GameInfo", GameInfo::Init},
        {"InputSystem"},
        {"Commercialize"},
        {"AnalyticsEvent", AnalyticsEvent::Init},
        {"SpriteLoader", SpriteLoader::Init},
        {"Mission", Mission::Init},
        {"PropEntity"},
        {"SaveStore", SaveStore::Init},
        {"BagManager"},
        {"GameService"},
        {"WeaponManager"},
        {"Collection"},
        {"AchievementManager"},
        {"DailyTaskManager"},
        {"TeachingManager"},
    };
    return steps;
}

void GamePlay::AddStep(const std::string& name, Step step) {
    for (auto& known : StartSteps())
        if (known.name == name) {
            known.step = std::move(step);
            return;
        }
    Log::Error("the start has no step ", name);
}

void GamePlay::OnCreated() {
    GameEntry::OnCreated();
    if (Stage::options().developer) GMUI = true;
    Above::updateLevel = BattleController::OnUpdate;  // samples have levels that only stand
    GMHelper::Init(process);
    TellState();
}

void GamePlay::TellState() {
    State::Add("battle", [] {
        auto& level = BattleController::ctrlProcedure();
        return Json(!level                 ? "none"
                    : level->isResult      ? "over"
                    : !level->isStartFight ? "begins"
                    : level->isPause       ? "paused"
                                           : "plays");
    });
    State::Add("mission", [] { return Json(BattleController::missionId()); });
    State::Add("missions", [] {  // how far the player is with each
        Json missions = Json::object();
        for (auto& mission : Mission::missionList)
            missions[std::to_string(mission->dbData.ID)] = EnumName(mission->station());
        return missions;
    });
    State::Add("node", [] {
        auto node = BattleController::currNode();
        return Json(node ? node->name : "");
    });
    State::Add("nodes", [] {
        Json nodes = Json::object();
        if (auto mission = BattleController::GetCurMission(); mission && mission->editorData)
            for (auto& task : mission->editorData->TaskNodes()) nodes[task->name] = EnumName(task->station);
        return nodes;
    });
    State::Add("music", [] {
        auto music = AudioManager::BGMProxy();
        return Json(music ? music->GetCurPlayName() : "");
    });
    State::Add("loading", [] { return Json(Loading::isOpen(UILoading::uiLoading)); });
    State::AddAction("EnterMission", [](auto& id) {
        auto mission = Mission::Find(std::stoi(id));
        if (!mission) throw std::runtime_error("there is no such mission");
        if (BattleController::ctrlProcedure()) throw std::runtime_error("a level is under way");
        BattleController::EnterBattle(mission, EnterNodeType::Restart);
    });
    auto level = []() -> BattleProcedure& {
        if (!BattleController::currNode()) throw std::runtime_error("no level has begun");
        return *BattleController::ctrlProcedure();
    };
    State::AddAction("SkipNode", [=](auto&) { level(), BattleController::SkipCurrNode(); });
    State::AddAction("WinMission", [=](auto&) { level().OnTaskResult(true); });
    State::AddAction("FailMission", [=](auto&) { level().OnTaskResult(false); });
    State::AddAction("ChangeLanguage", [](auto&) { Instance()->ChangeLanguage(); });
}

void GamePlay::OnStart() {
    if (isWhole) TellMissing();
    StartRoutine();
}

void GamePlay::TellMissing() {
    for (auto& hook : Hooks::Missing()) Log::Error("no room fills the hook ", hook);
    for (auto& [name, step] : StartSteps())
        if (!step) Log::Error("no room has the step of the start ", name);
    for (auto& name : BattleProcedure::Missing()) Log::Error("no room has what levels begin with: ", name);
}

Method GamePlay::StartRoutine() {
    constexpr double patience = 20;
    Prepare();
    for (auto& [name, step] : StartSteps()) {
        if (!step) continue;
        if (!Guarded(name, [&] { step(process); })) process->SetComplete();
        double begin = Time::unscaledSinceStart();
        std::function<bool()> isOver = [this, begin] {
            return process->IsDone() || Time::unscaledSinceStart() - begin > patience;
        };
        if (!isOver()) co_await Async::WaitUntil(isOver, this);
        if (!process->IsDone()) Log::Error("the start goes on without ", name, ", which does not end");
    }
    StartGame();
}

void GamePlay::Prepare() {
    Device::gyroscopeEnabled(true);
    OnGameUpdate.Add([] { ScreenOrientationListener::Instance().CheckScreenOrientation(); });
    Device::keepAwake(true);
    auto& sdk = SDK::SDKManager::GetInstance();
    sdk.InitALLSDK();
    if (debugManager) World::Destroy(*debugManager);
    sdk.MyCommonSDK->HideSplash();
    Loading::Open(UILoading::uiLoading, LoadingKey::AppStart);
}

void GamePlay::StartGame() {
    process->Reset();
    GameScene::Load("UIScene", [self = Ref<GamePlay>(this)] {
        auto checks = New<RunTimeSequence>();
        // Its own steps don't keep it: one that never ends would do so for ever.
        Ref<RunTimeSequence> running = checks;
        checks->Add(New<RunTimeAction>([=] { self->ShiMing(running); }));
        checks->Add(New<RunTimeAction>([=] { self->FangChenMi(running); }));
        checks->OnComplete([self] {
            self->AppStartUI();
            if (auto analytics = AnalyticsCustom::Instance()) analytics->GameSart();
            self->process->SetComplete();
        });
        checks->NextAction();
    });
}

void GamePlay::ShiMing(const Pin<RunTimeSequence>& sequence) {
    auto& sdk = SDK::SDKManager::GetInstance();
    if (sdk.MyAntiAddictionSDK->IsRegistered()) return sequence->NextAction();
    sdk.MyAntiAddictionSDK->ShowRealNameDialog([sequence](const std::string& state) {
        if (state == "0")
            sequence->NextAction();
        else
            SDK::SDKManager::GetInstance().MyCommonSDK->ExitGame();
    });
}

void GamePlay::FangChenMi(const Pin<RunTimeSequence>& sequence) {
    auto& accounts = DataMgr::Instance().GetSqlService<Project::Data::PlayerSaveData>();
    auto account = accounts.WhereID(1);
    if (account && account->userType == "1") return sequence->NextAction();
    if (SDK::SDKManager::GetInstance().MyAntiAddictionSDK->GetUserType() != 0) {
        Loading::Close(UILoading::uiLoading, LoadingKey::AppStart);
        CommonPopup::Popup("贴心小提示",
                           "亲爱的玩家,根据国家防沉迷政策,您今日剩余的游戏时长为0,快去休息一下吧~", {},
                           {{[] { SDK::SDKManager::GetInstance().MyCommonSDK->ExitGame(); }, "退出游戏"}});
        return;
    }
    accounts.UpdateAll([](auto& row) { return row.ID == 1; }, {"userType"}, {"1"});
    sequence->NextAction();
}

void GamePlay::AppStartUI() {
    Callback<> openMenu = [] {
        UIController::Open(ScreenName::MainUI, UITweenType::Fade);
        Loading::Close(UILoading::uiLoading, LoadingKey::AppStart);
        if (SaveFileStore::leavesFilesAlone) CommonPopup::Ask("1853");
    };
    if (!UIController::Get(ScreenName::OpenAppUI)->exists()) return openMenu();  // the way in stays open
    UIController::Open(ScreenName::OpenAppUI, UITweenType::None, {openMenu});
}

void GamePlay::OnFrame() {
    GameEntry::OnFrame();
    SystemUpdate::Update();
    if (Input::quitRequested()) KeepProgress();
}

// Who closes the window keeps as much as who leaves by the menu, where he could have.
void GamePlay::KeepProgress() {
    auto& level = BattleController::ctrlProcedure();
    if (!level || !level->isStartFight || AboveFlow::isInScene()) return;
    OnPause();  // whoever is just falling leaves his souls
    BattleController::Save();
}

void GamePlay::OnDestroyed() {
    BattleController::Clear();
    GameEntry::OnDestroyed();  // closes the databases, too
}

void GamePlay::Back() {
    if (UIController::PhysicalBack()) OnBack();
}

void GamePlay::OnPause() {
    BattleController::Pause(PauseKey::Application);
}
void GamePlay::OnContinue() {
    BattleController::Continue(PauseKey::Application);
}

void GamePlay::ChangeLanguage() {
    int language = Language::currentLanguage();
    if (language == Language::English) Language::ChangeLanguage(Language::Chinese);
    if (language == Language::Chinese) Language::ChangeLanguage(Language::English);
}
