#include "game/props/things/Lantern.h"

#include "engine/physics/Physics.h"
#include "engine/render/Lamp.h"
#include "engine/time/Tween.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Answered.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/BlackMaskChange.h"
#include "framework/ui/UICommpont.h"
#include "framework/ui/UIController.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/SaveStore.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/flow/IMonster.h"
#include "game/flow/NodeParent.h"
#include "game/flow/SceneCtrl.h"
#include "game/player/PlayerCtrl.h"
#include "game/player/body/PlayerDeath.h"
#include "game/props/map/MapAreaMark.h"

using Lantern = FuHuoDengLongProp;

static constexpr const char* lighting =
    "DengLongInteraction";  // keeps touches away until its screen is there
// Those that the story names, by their creators.
static constexpr int blackOnes = 10075, lanes = 10027, oldWomans = 10074;

static Ref<PropsCreator> FindCreator(int id) {
    auto& all = PropsCreator::editorList;
    auto found = std::find_if(all.rbegin(), all.rend(), [=](auto& creator) {
        return creator->id == id && creator->sceneObject().activeInHierarchy();
    });
    return found == all.rend() ? Ref<PropsCreator>() : *found;
}

Ref<Lantern> Lantern::GetDenglongByCreatorId(int creatorId) {
    auto creator = FindCreator(creatorId);
    return creator ? creator->props.As<Lantern>() : Ref<Lantern>();
}

std::vector<Ref<Lantern>> Lantern::GetAllDenglong() {
    std::vector<Ref<Lantern>> all;
    for (auto& creator : PropsCreator::editorList)
        if (auto lantern = creator->props.As<Lantern>()) all.push_back(lantern);
    return all;
}

int Lantern::GetLastReviveDenglong() {
    return ExtendUtil::ToInt(SaveStore::Read(reviveKey).value_or(""));
}

static float PlayerDistance(const Transform& place) {
    return Player::player ? (Player::player->transform().position() - place.position()).Length() : 0;
}

// Before any lantern was lit, the dead wake at the one that the story has for them, if it stands in their
// stretch of the level. Who only begins does so where the stretch begins, and in later nights also who dies
// nearer to that: it may lie across a river.
static int FirstLantern() {
    auto& level = BattleController::ctrlProcedure();
    if (!level || !level->isStartFight || !level->mission) return 0;
    int id = blackOnes;
    if (BattleController::missionId() == Mission::firstNight)
        id = AboveFlow::completeTeaching(TeachingName::PoPoAnim) ? lanes : oldWomans;
    auto creator = FindCreator(id);
    auto stretch = creator ? creator->sceneObject().GetComponentInParent<NodeParent>() : Ref<NodeParent>();
    if (!stretch || stretch->node != level->currentNode) return 0;
    auto& start = stretch->playerCreator();
    bool isAtStart =
        id == blackOnes && start && PlayerDistance(start->transform()) < PlayerDistance(creator->transform());
    return isAtStart ? 0 : id;
}

void Lantern::Revive(Answer callback) {
    int id = GetLastReviveDenglong();
    if (id == 0) id = FirstLantern();
    if (id == 0) return callback({});
    auto lantern = GetDenglongByCreatorId(id);
    if (!lantern) {
        Log::Error(ExtendUtil::Format("操蛋了，没找到复活点！{0}", {id}));
        return callback({});
    }
    AnalyticsEvent::SendEvent(AnalyticsType::LanternResurrection, std::to_string(id), true);
    lantern->LoadScenes([=] { callback(lantern ? lantern->playerRevivePoint : Ref<Transform>()); });
}

void Lantern::LoadScenes(std::function<void()> callback) {
    auto scenes = BattleController::GetCtrl<SceneCtrl>();
    if (loadSceneList.empty() || !scenes) return callback();
    scenes->ChangeScene(loadSceneList, std::move(callback));
}

void Lantern::Teleport(int id) {
    if (auto lantern = GetDenglongByCreatorId(id)) lantern->Arrive();
}

// Nothing can happen to the player while it is dark.
Method Lantern::Arrive() {
    auto player = Player::player;
    if (!player || std::exchange(isArriving, true)) co_return;
    Store();  // with the charm that it takes: whoever leaves on the way wakes here
    player->death->Shield();
    BlackMaskChange::Instance->Open(0.25f);
    co_await Async::WaitforSecondsRealTime(0.25f, this);
    BlackMaskChange::Instance->Black();  // also over the screen that the map has left
    if (loadSceneList.empty()) {
        co_await Async::WaitforSecondsRealTime(2, this);
    } else {
        Answered isThere;
        LoadScenes(isThere);
        co_await isThere.Wait(this);
    }
    isArriving = false;
    if (!player) co_return BlackMaskChange::Instance->Close(0.25f);  // else his waking does it
    player->death->EndShield();
    player->Place(*playerRevivePoint);
    AnalyticsEvent::SendEvent(AnalyticsType::Delivery, std::to_string(MapAreaMark::GetLastStayId()), true);
    Record();
    player->PlayWeakUp([self = Ref<Lantern>(this)] {
        EventCenter::Dispatch(Events::piao, "2336");
        if (self) self->OpenDenglong(true);
    });
}

void Lantern::HeiWuChangInteract() {
    auto lantern = GetDenglongByCreatorId(blackOnes);
    if (!lantern) return;
    lantern->interactiveCount++;
    lantern->RunLogicalOnSelfWithNoSender(RunLogicalName::On);
}

void Lantern::EditorUnlockAllDenglong() {
    for (auto& lantern : GetAllDenglong()) lantern->ChangeToOn(true);
}

bool Lantern::IsOpen() const {
    return deng_liang && deng_liang->activeSelf();
}

void Lantern::Show(bool lit) {
    deng_liang->SetActive(lit);
    deng_mie->SetActive(!lit);
}

void Lantern::ChangeToOn(bool on) {
    bool spreads = on && !IsOpen();
    Show(on);
    if (spreads) Spread();
}

// It catches, and the light creeps over paving and walls.
void Lantern::Spread() {
    AudioManager::Play("LanternWakes", transform().position());
    for (auto& lamp : deng_liang->GetComponentsInChildren<Lamp>(true)) {
        float strength = lamp->intensity, range = lamp->range;
        Tweens::Start(4,
                      [=](float t, bool) {
                          lamp->intensity = strength * (0.02f + 0.98f * t * t);
                          lamp->range = range * (0.15f + 0.85f * t);
                      })
            .SetEase(Ease::OutCubic)
            .Unscaled()  // its screen stops the game
            .With(*lamp);
    }
}

// As far off as there is room.
void Lantern::ShowRestView(bool isShown) {
    if (!restView) return;
    restView->SetActive(isShown);
    auto player = Player::player;
    if (player && player->effectCamera) player->effectCamera->enabled(!isShown);  // the hands are not there
    if (!isShown) return;
    auto& view = restView->transform();
    if (restHome.SquaredLength() == 0) restHome = view.localPosition();
    Vector3 middle = transform().TransformPoint({0, restHome.y, 0.9f}),
            wanted = transform().TransformPoint(restHome);
    Vector3 way = wanted - middle;
    RaycastHit wall;
    if (Physics::Raycast({middle, way.Normalized()}, way.Length(), wall, MaskLayer::obstacal))
        wanted = middle + way.Normalized() * std::max(1.0f, wall.distance - 0.3f);
    view.position(wanted);
}

std::string Lantern::tips() const {
    auto own = RestingPlace::tips();
    return own.empty() ? TextOf(IsOpen() ? "3916" : "3915") : own;
}

void Lantern::OnInteractive() {
    if (interactiveCount > 1) RestingPlace::OnInteractive();
    OpenDenglong(false);
}

void Lantern::OpenDenglong(bool fromTeleport) {
    if (!fromTeleport) RunLogicalOnSelf(RunLogicalName::On);
    if (auto monsters = BattleController::GetCtrl<IMonsterCtrl>()) monsters->ResetMonster();
    if (auto players = BattleController::GetCtrl<PlayerCtrl>()) players->RecoveryPlayer();
    EventCenter::Dispatch(Events::OnInteracterDenglong);
}

void Lantern::OnInitLogical(const LevelAction& action) {
    RestingPlace::OnInitLogical(action);
    Show(action.logical == RunLogicalName::On);
    if (creator->isRenamed && GetLastReviveDenglong() == creator->formerId) Store();  // it is still home
}

void Lantern::OnRunPerformance(const LevelAction& action) {
    RestingPlace::OnRunPerformance(action);
    if (action.logical != RunLogicalName::On) return;
    if (action.sender != creator->asSender())
        ChangeToOn(true);
    else if (interactiveCount == 1)
        Light();
    Record();
}

// By the player's hand, the first time.
void Lantern::Light() {
    auto lit = [self = Ref<Lantern>(this)] {
        if (!self) return;
        self->ChangeToOn(true);
        UICommpont::FreezeUI(lighting);
        self->OpenScreen();
    };
    auto player = Player::player;
    if (!player || player->inTimeline) return lit();  // a scene that is refused calls nobody back
    player->DengLongInteraction(sceneObject(), lit);
}

Method Lantern::OpenScreen() {
    auto screen = UIController::Open(OpenUIName, UITweenType::None, {Ref<PropsBase>(this), true});
    co_await screen->UntilSeen(this);
    UICommpont::UnFreezeUI(lighting);
}

void Lantern::Store() {
    SaveStore::Write(reviveKey, std::to_string(creator->id), "");
}

void Lantern::Record() {
    Store();
    if (sceneObject().activeInHierarchy())
        SaveNextFrame();
    else
        Log::Error("lantern ", creator->id, " is recorded though it is not there");
}

Method Lantern::SaveNextFrame() {
    co_await Async::WaitForEndOfFrame(this);
    BattleController::Save();
}

void Lantern::OnDestroyed() {
    UICommpont::UnFreezeUI(lighting);
    if (isArriving && BlackMaskChange::Instance) BlackMaskChange::Instance->Close(0);
    RestingPlace::OnDestroyed();
}

void FuHuoDengLongProp2::Record() {
    Store();
    SaveNextFrame();
}

void FuHuoDengLongProp2::OnRunPerformance(const LevelAction& action) {
    if (action.logical == RunLogicalName::On) Record();
}
