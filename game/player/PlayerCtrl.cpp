#include "game/player/PlayerCtrl.h"

#include "framework/core/events/Announce.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/loading/Loading.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Answered.h"
#include "framework/core/waits/Async.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/BlackMaskChange.h"
#include "framework/ui/UIController.h"
#include "framework/ui/UILoading.h"
#include "game/data/SaveStore.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/flow/GamePlay.h"
#include "game/flow/SceneCtrl.h"
#include "game/player/body/PlayerDeath.h"
#include "game/player/scenes/TimelineCtrl.h"

void PlayerCtrl::StartBattle(EnterNodeType type) {
    enterType = type;
    if (type == EnterNodeType::FromSave) ReadData();
    loadPlayer = Step(&PlayerCtrl::LoadPlayer);
    openGameUi = Step(&PlayerCtrl::OpenGameUi);
    EventCenter::Register(Events::OnGetWeapon, {this, &PlayerCtrl::OnGetWeapon});
    EventCenter::Register(Events::OnWeaponUpgrade, {this, &PlayerCtrl::OnWeaponUpgrade});
    EventCenter::Register(Events::OnPlayerDeath, {this, &PlayerCtrl::OnPlayerDeath});
    EventCenter::Register(Events::OnWeaponFire, {this, &PlayerCtrl::OnWeaponFire});
}

void PlayerCtrl::ExitBattle(OutGameStation) {
    Async::StopAsync(this);  // who leaves during the ending doesn't take its result along to the menu
}

void PlayerCtrl::OnNodeEnter(NodeBase&, EnterNodeType type) {
    if (type == EnterNodeType::NextNode || type == EnterNodeType::SkipNode) return;
    enterType = type;
    bronPlayer = Step(&PlayerCtrl::BronPlayer);
    bronAnim = Step(&PlayerCtrl::BronAnim);
}

void PlayerCtrl::OnTaskResult(bool result) {
    hasWon = result;
    auto& run = PlayedRun::last;
    run.pills = makeAlchemyCount;
    run.shots = fireCount;
    run.deaths = deathCount;
    run.ending.clear();
    endAction = Step(&PlayerCtrl::EndAction);
}

void PlayerCtrl::OnGetWeapon(int id) {
    if (player) player->GetWeapon(id);
}

void PlayerCtrl::OnWeaponUpgrade(int id, int levels) {
    if (player) player->WeaponUpgrade(id, levels);
}

std::string PlayerCtrl::localFileName() const {
    return SaveStore::savePath;
}

std::string PlayerCtrl::GetWriteDate() {
    return std::to_string(fireCount) + "|" + std::to_string(deathCount) + "|" +
           std::to_string(makeAlchemyCount);
}

void PlayerCtrl::ReadData() {
    auto text = SaveStore::Read(*this);
    if (!text || text->empty()) return;
    auto saved = ExtendUtil::Split(*text, '|');
    int* counts[] = {&fireCount, &deathCount, &makeAlchemyCount};
    for (size_t i = 0; i < std::min(saved.size(), std::size(counts)); i++)
        *counts[i] = ExtendUtil::ToInt(saved[i]);
}

void PlayerCtrl::Save() {
    if (!player) return;
    for (auto& weapon : player->weaponManager->ownWeapon) weapon->Save();
    player->Save();
    SaveStore::Write(*this);
}

void PlayerCtrl::Load(const Ref<Transform>& parent, bool readData,
                      std::function<void(const Ref<Player>&)> answer) {
    AssetLoad::LoadSceneObject<Player>("Agent/Player/Player.prefab", parent, [=](const Ref<Player>& player) {
        if (!player) return answer(player);
        player->sceneObject().SetActive(false);
        player->Init();
        player->weaponManager->Load(player, readData);
        answer(player);
    });
}

void PlayerCtrl::LoadPlayer() {
    loadPlayer = nullptr;
    Load(BattleController::heroRoot(), enterType == EnterNodeType::FromSave,
         [self = Ref<PlayerCtrl>(this)](const Ref<Player>& loaded) {
             if (!self) return;
             self->player = loaded;
             BattleController::NextFinishAction("LoadPlayer");
         });
}

void PlayerCtrl::BronPlayer() {
    bronPlayer = nullptr;
    auto next = [] { BattleController::NextFinishAction("BronPlayer"); };
    if (!player) return next();
    player->death->GoToStart([self = Ref<PlayerCtrl>(this), next] {
        if (!self || !self->player) return;
        self->player->sceneObject().SetActive(true);
        self->player->ShowPlayer(self->enterType);
        AudioManager::UseListener(false);
        Announce(Events::OnPlayerComplete);
        next();
    });
}

void PlayerCtrl::BronAnim() {
    bronAnim = nullptr;
    auto next = [] { BattleController::NextFinishAction("BronAnim"); };
    BattleController::TrySendEvent(SendEventCondition::PlayerBorn);
    if (auto game = GamePlay::Instance()) game->firstGame = false;
    if (!player) return next();
    auto play = [&](const char* story, const char* mark) {
        auto over = [=] {
            LocalFileMgr::SetInt(mark, 1);
            next();
        };
        if (!player->PlayStoryTimeline(story, over)) next();  // the level began with another story
    };
    if (!AboveFlow::completeTeaching(TeachingName::MoveTeaching))
        play(StoryKey::StandUp, StoryKey::StandUpSeen);
    else if (player->death->isAtPoPo && LocalFileMgr::ContainKey(StoryKey::JumpDownSeen) &&
             !AboveFlow::completeTeaching(TeachingName::PoPoAnim))
        play(StoryKey::PoPoStory, StoryKey::PoPoStory);
    else
        player->PlayWeakUp(next);
}

void PlayerCtrl::OpenGameUi() {
    openGameUi = nullptr;
    OpenScreen(this);
}

Method PlayerCtrl::OpenScreen(Ref<BattleSystem> system) {
    auto screen = UIController::Open(BattleController::screen(), UITweenType::Fade);
    co_await screen->UntilSeen(system);
    BattleController::NextFinishAction("openGameUi");
}

AsyncTask PlayerCtrl::PlayEnding(const std::string& key) {
    Answered over;
    TimelineCtrl::Answer play = [over](auto& timeline) { timeline ? timeline->Play({}, {}, over) : over(); };
    auto timelines = BattleController::GetCtrl<TimelineCtrl>();
    timelines ? timelines->GetEndTimeline(key, play) : play({});
    return over.Wait(this);
}

namespace {
struct Ending {
    const char *boss, *place, *last;  // the boss's scene, and where which one follows it
    const char* told;                 // what the player has brought about
};
}  // namespace

// Without one it is none: the result comes at once.
static const Ending* EndingOf(GameDifficulte level, bool killsLiuShi) {
    static const Ending playOver{"LiuSonDie", "*Scenes_01_Blood", "NormalEnd", "3613"},
        knotUntied{"LiuShiDie", "*Scenes_01_Night", "NoKillEnd", "3643"},
        threadsCut{"LiuShiDie", "*Scenes_01_Night", "KillEnd", "3633"};
    if (level == GameDifficulte::Normal) return &playOver;
    if (level == GameDifficulte::Hard) return killsLiuShi ? &threadsCut : &knotUntied;
    return nullptr;
}

// A won level goes dark, tells how it ends, and shows the result.
Method PlayerCtrl::EndAction() {
    endAction = nullptr;
    if (hasWon) {
        co_await Async::WaitforSecondsRealTime(2, this);
        BlackMaskChange::Instance->Open(0.25f);
        co_await Async::WaitforSecondsRealTime(0.8f, this);
        UIController::Get(ScreenName::GameUI)->isVisiable(false);
        if (player) player->sceneObject().SetActive(false);
        AudioManager::UseListener(true);
    }
    auto mission = hasWon ? BattleController::GetCurMission() : Ref<Mission>();
    if (auto* ending = mission ? EndingOf(mission->difficulte, false) : nullptr) {
        co_await PlayEnding(ending->boss);
        ending = EndingOf(mission->difficulte, killLiuShi);  // which he has decided just now
        PlayedRun::last.ending = ending->told;
        Loading::Open(UILoading::uiLoading, "EndTimeline", {std::string()});  // nobody is to fight now
        Answered isThere;
        BattleController::GetCtrl<SceneCtrl>()->ChangeScene({ending->place}, {}, isThere);
        co_await isThere.Wait(this);
        auto last = PlayEnding(ending->last);
        co_await Async::WaitforSeconds(0.5f, this);
        Loading::Close(UILoading::uiLoading, "EndTimeline");
        co_await last;
    }
    ShowResult();
}

void PlayerCtrl::ShowResult() {
    SaveStore::DeleteFile(false);  // there is nothing left to go on with
    Callback<> leave = [] { BattleController::NextFinishAction("EndAction"); };
    auto result = UIController::Open(hasWon ? "SuccessUI" : "FailUI", UITweenType::Fade, {leave});
    result->OnOpenComplete.Add([](UITweenType) { BlackMaskChange::Instance->Close(0.25f); });
}
