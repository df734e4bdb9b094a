#include "game/screens/MainUI.h"

#include "engine/loop/Stage.h"
#include "framework/core/events/GlobleTrigger.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/loading/GameScene.h"
#include "framework/core/loading/Loading.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/waits/Async.h"
#include "framework/data/Channel.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/FontSetting.h"
#include "framework/ui/Language.h"
#include "framework/ui/UIController.h"
#include "framework/ui/UILoading.h"
#include "game/data/DataMgr.h"
#include "game/data/HttpCache.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"
#include "game/flow/GamePlay.h"
#include "game/growth/tasks/Achievements.h"
#include "game/growth/tasks/DailyTasks.h"
#include "game/progression/BagManager.h"
#include "game/progression/Collection.h"
#include "game/progression/Commercialize.h"
#include "game/screens/ArtUI.h"

constexpr const char *introSeen = "UITimeline", *introLoading = "NewGameAnim";

void MainUI::OnChildStart() {
    continueBtn->AddListener({this, &MainUI::OnContinue});
    newgameBtn->AddListener({this, &MainUI::ClickNewGame});
    languageBtn->AddListener([] { GamePlay::Instance()->ChangeLanguage(); });
    levelBackBtn->AddListener({this, &MainUI::BackBtn});
    Opens(setBtn, "SettingUI", UITweenType::None);
    Opens(otherBtn, "ArtUI", UITweenType::Fade);
    Opens(collectionBtn, "CollectionUI", UITweenType::None);
    Opens(achieveBtn, "AchievementUI", UITweenType::None);
    dailyTaskBtn->AddListener([] { UIController::Open("DailyTaskUI", UITweenType::None, {"DailyTask"}); });
    storebtn->AddListener([] { Commercialize::OpenStore(); });
    for (int i = 0; i < int(rankBtn.size()); i++)
        rankBtn[size_t(i)]->AddListener({this, &MainUI::OnRankButton}, i);
    if (Channel::isChina()) {
        ageTipBtn->OnActive(true);
        ageTipBtn->AddListener([] { UIController::Popup("AgeTipPopup", UITweenType::Fade); });
        clearData->OnActive(true);
        clearData->AddListener({this, &MainUI::OnClearData});
    }
    lockIcon->SetActive(false);
    otherLable->color.a = 1;

    auto& login = HttpCache::Instance().login;
    login.Login([] {});
    login.GetTime();
    Commercialize::QueryPurchases();
    AudioManager::PlayMusic("BGM_mainmenu");
}

void MainUI::Opens(const Ref<UIBtnBase>& button, const std::string& screen, UITweenType tween) {
    button->interactable = UIController::Get(screen)->exists();
    button->AddListener([=] { UIController::Open(screen, tween); });
}

void MainUI::OnEnabled() {
    achievetip->SetTarget(AchievementManager::Instance().Dots());
    tasktip->SetTarget(DailyTaskManager::Instance().Dots());
    collectiontip->SetTarget(Collection::Dots());
}

void MainUI::Refresh(const Args&) {
    HangSlips();
    TellNewRoad();
    otherTip->SetActive(otherBtn->interactable && ArtUI::isNew());
}

// Once for each, also to who closed the game before he came here.
void MainUI::TellNewRoad() {
    auto told = [](const Mission& mission) { return "told " + std::to_string(mission.dbData.ID); };
    Ref<Mission> opened;
    GlobleTrigger::Trigger("MissionComplete",
                           [&](const Args& args) { opened = args.at(0).As<Ref<Mission>>(); });
    for (auto& mission : Mission::missionList)
        if (!opened && mission->station() == CommonStation::Unlocked &&
            mission->difficulte != GameDifficulte::Normal && !LocalFileMgr::ContainKey(told(*mission)))
            opened = mission;
    if (!opened) return;
    LocalFileMgr::Record(told(*opened));
    if (UIController::Get("NewDifficulty")->exists())
        UIController::Popup("NewDifficulty", UITweenType::None, {opened});
}

// Side by side, the likeliest one lit.
void MainUI::HangSlips() {
    auto saved = Saved();
    if (saved) act->SetKey(saved->dbData.title);
    continueBtn->OnActive(bool(saved));
    newgameBtn->sceneObject().GetComponentInChildren<Label>()->SetKey(hasBegun() ? "3036" : "3034");
    continueBtn->isLit(bool(saved));
    newgameBtn->isLit(!saved);
    constexpr float middle = -432, distance = 224;
    float x = middle - distance / 2;
    for (auto& slip : {continueBtn, newgameBtn})
        if (slip->sceneObject().activeSelf()) x += distance / 2;
    for (auto& slip : {continueBtn, newgameBtn}) {
        if (!slip->sceneObject().activeSelf()) continue;
        auto& rect = RectTransform::Get(slip->transform());
        rect.anchoredPosition({x, rect.anchoredPosition().y});
        x -= distance;
    }
}

bool MainUI::hasBegun() const {
    return !GamePlay::Instance()->firstGame || LocalFileMgr::ContainKey(introSeen) ||
           Mission::GetMaxCompleteMissionID() > 0;
}

Ref<Mission> MainUI::Saved() const {
    if (!SaveStore::hasSave()) return {};
    auto text = SaveStore::Read(SaveKey::BattleMission);
    for (auto& mission : Mission::missionList)
        if (text && *text == std::to_string(mission->dbData.ID)) return mission;
    return {};
}

void MainUI::OnContinue() {
    BattleController::EnterBattle(Saved(), EnterNodeType::FromSave);
}

void MainUI::ClickNewGame() {
    if (hasBegun()) return ShowLevels();
    MainUILevel::BeginAnew([self = Ref<MainUI>(this)] { self->PlayNewGameAnim(); });
}

Method MainUI::PlayNewGameAnim() {
    sceneObject().SetActive(false);
    UIController::canPhysiceback(false);
    Loading::Open(UILoading::uiLoading, introLoading);
    co_await Async::WaitforSeconds(0.5f, this);

    struct Loads : Object {
        int done = 0;
        Ref<FirstGameTimeline> timeline;
    };
    auto loads = New<Loads>();
    GameScene::Load("Scenes_01_Day", [loads] {
        loads->done++;
        AssetLoad::LoadSceneObject<FirstGameTimeline>("Timeline/Story/01StartGame.prefab", {},
                                                      [loads](const Ref<FirstGameTimeline>& timeline) {
                                                          loads->timeline = timeline;
                                                          loads->done++;
                                                      });
    });
    GameScene::LoadAdditive("Scenes_02_Night", [loads] { loads->done++; });
    while (loads->done < 3) co_await Async::WaitForEndOfFrame(this);

    StartGame(loads->timeline);
    BagManager::NewGame();
    Loading::Close(UILoading::uiLoading, introLoading);
}

void MainUI::StartGame(const Ref<FirstGameTimeline>& timeline) {
    auto enter = [] {
        UIController::canPhysiceback(true);
        BattleController::EnterBattle(Mission::Find(Mission::firstNight), EnterNodeType::Restart);
    };
    if (!timeline) {
        GameDebug::LogError("未成功播放第一次游戏动画！！！");
        return enter();
    }
    timeline->Play({}, {}, [enter] {
        LocalFileMgr::SetInt(introSeen, 1);
        enter();
    });
}

void MainUI::OnRankButton(int index) {
    UIController::Open("RankUI", UITweenType::None, {index});
}

void MainUI::OnClearData() {
    CommonPopup::Confirm("1817", ClearAll);
}

// Nothing is left to go on with: the only way from here is out.
void MainUI::ClearAll() {
    UIController::canPhysiceback(false);
    std::string result = "1818";
    try {
        LocalFileMgr::RemoveAllKey();
        SaveStore::DeleteFile(true);
        DataMgr::Instance().DeleteData();
    } catch (const std::exception& fault) {
        GameDebug::LogError("the player's data could not be cleared: ", fault.what());
        result = "3110";
    }
    CommonPopup::Ask(result, {{[] { Stage::Quit(); }, CommonPopup::ok}});
}

void MainUI::OnExit(const Args&) {
    if (levelPanel->activeSelf()) return BackBtn();
    CommonPopup::Confirm("1806", [] { Stage::Quit(); });
}
