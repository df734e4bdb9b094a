#include "game/player/scenes/PlayerScene.h"

#include <algorithm>

#include "engine/navigation/NavAgent.h"
#include "engine/physics/Physics.h"
#include "framework/core/events/Announce.h"
#include "framework/core/space/MaskLayer.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerHands.h"
#include "game/player/body/PlayerPush.h"
#include "game/player/cameras/GameCameraCtrl.h"

using ShowModel = PlayerTimelineModel::ShowModel;
using S = PlayerScene;

const S::Kind S::Story{
    PlayerStation::Story,
    TimeLineType::Story,
    ShowModel::None,
    {&S::BodyOff, &S::AddFlag, &S::LevelView, &S::GoToPoint, &S::ShowBody, &S::StandUp, &S::TellBegin},
    {&S::BodyOn, &S::TellEnd, &S::TellStoryEnd, &S::ShowHands, &S::Release, &S::TellAsker, &S::DropFlag}};

const S::Kind S::RemoveSeal{
    PlayerStation::Story,
    TimeLineType::Story,
    ShowModel::LingDang,
    {&S::AddFlag, &S::BodyOff, &S::LevelView, &S::GoToPlace, &S::ShowBody, &S::StandUp, &S::TellBegin},
    {&S::TellEnd, &S::ShowHands, &S::Release, &S::DropFlag, &S::BodyOn, &S::TellAsker}};

const S::Kind S::DengLong{
    PlayerStation::Story,
    TimeLineType::Story,
    ShowModel::None,
    {&S::AddFlag, &S::BodyOff, &S::LevelView, &S::BringTimeline, &S::StandUp, &S::ShowBody, &S::TellBegin},
    {&S::TellAsker, &S::TellEnd, &S::ShowHands, &S::Release, &S::DropFlag, &S::BodyOn}};

const S::Kind S::Rowing{
    PlayerStation::Story,
    TimeLineType::Story,
    ShowModel::None,
    {&S::AddFlag, &S::BodyOff, &S::LevelView, &S::ShowBody, &S::BodyOn, &S::StandUp, &S::TellBegin},
    {&S::TellEnd, &S::ShowHands, &S::Release, &S::DropFlag, &S::TellAsker}};

const S::Kind S::Ass{
    PlayerStation::Ass,
    TimeLineType::Ass,
    ShowModel::Weapon,
    {&S::BodyOff, &S::AddFlag, &S::LevelView, &S::StepBehind, &S::ShowBody, &S::StandUp, &S::TellBegin},
    {&S::BodyOn, &S::TellEnd, &S::ShowHands, &S::LookAgain, &S::LetMonsterGo, &S::TellAsker, &S::DropFlag,
     &S::Release, &S::CrouchAgain}};

const S::Kind S::Excute{
    PlayerStation::Excute,
    TimeLineType::Exc,
    ShowModel::Weapon,
    {&S::BodyOff, &S::AddFlag, &S::LevelView, &S::Face, &S::ShowBody, &S::StandUp, &S::TellBegin},
    {&S::BodyOn, &S::TellEnd, &S::ShowHands, &S::LookAgain, &S::LetMonsterGo, &S::DropFlag, &S::TellAsker,
     &S::Release, &S::CrouchAgain}};

const S::Kind S::GetOut{
    PlayerStation::Excute,
    TimeLineType::GetOut,
    ShowModel::None,
    {&S::TellBegin, &S::BodyOff, &S::AddFlag, &S::LevelView, &S::Face, &S::ShowBody, &S::StandUp},
    {&S::BodyOn, &S::LetMonsterGo, &S::TellEnd, &S::ShowHands, &S::LookAgain, &S::DropFlag, &S::Release,
     &S::CrouchAgain}};

// Who dies stays dead: the flag remains.
const S::Kind S::Death{
    PlayerStation::Death,
    TimeLineType::KillPlayer,
    ShowModel::None,
    {&S::BodyOff, &S::AddFlag, &S::LevelView, &S::Face, &S::ShowBody, &S::StandUp, &S::TellBegin},
    {&S::BodyOn, &S::LetMonsterGo, &S::TellEnd, &S::ShowHands, &S::Release, &S::TellAsker}};

PlayerScene::PlayerScene(Player& player, const Kind& kind, const Ref<IMonster>& monster)
    : kind(kind), player(&player), monster(monster) {}

Pin<PlayerScene> PlayerScene::Take(Player& player, const Kind& kind, const Ref<IMonster>& monster) {
    if (std::exchange(player.inTimeline, true)) return {};
    player.hands->BreakUsePill();
    player.push->EndDragMove();
    return Pin<PlayerScene>(new PlayerScene(player, kind, monster));
}

void PlayerScene::Ask(const std::function<void(TimelineCtrl&, const TimelineCtrl::Answer&)>& find) {
    TimelineCtrl::Answer answer = [self = Pin<PlayerScene>(this)](auto& timeline) { self->Play(timeline); };
    auto timelines = BattleController::GetCtrl<TimelineCtrl>();
    timelines ? find(*timelines, answer) : answer({});
}

void PlayerScene::Play(const Ref<TimelineController>& found) {
    if (!player) return;
    timeline = found;
    bool needsMonster = kind.type != TimeLineType::Story;
    if (!timeline || !timeline->canPlay() || (needsMonster && !monster)) {
        Release();
        auto& answer = instead ? instead : whenOver;
        if (answer) answer();
        return;
    }
    Run(kind.begin);
    timeline->Play(
        player, monster, [self = Pin<PlayerScene>(this)] { self->Run(self->kind.end); }, prop);
}

// A step that fails, or who hears of it and fails, doesn't keep the others from being done.
void PlayerScene::Run(const std::vector<Step>& steps) {
    for (auto step : steps)
        if (player) Guarded("a scene with the player", [&] { (this->*step)(); });
}

void PlayerScene::BodyOff() {
    player->hands->TakeBody(Keeper::Scene);
}
void PlayerScene::BodyOn() {
    player->hands->GiveBody(Keeper::Scene);
}
void PlayerScene::AddFlag() {
    player->AddStation(kind.flag);
}
void PlayerScene::DropFlag() {
    player->RemoveStation(kind.flag);
}
void PlayerScene::LevelView() {
    lastHeading = player->transform().localRotation();
    lastPitch = player->cameraRoot->localRotation();
    player->LevelView();
}

void PlayerScene::GoToPoint() {
    if (timeline->playerPoint) player->PutAt(*timeline->playerPoint);
}

void PlayerScene::GoToPlace() {
    if (!place) return;
    timeline->transform().position(place->position());
    timeline->transform().rotation(place->rotation());
    player->PutAt(*place);
}

void PlayerScene::BringTimeline() {
    if (place) {
        timeline->transform().position(place->position());
        timeline->transform().rotation(place->rotation());
    }
    GoToPoint();
}

// Nobody plays half in a wall.
static bool HasRoom(const Vector3& from, const Vector3& place) {
    constexpr float chest = 1.1f, body = 0.35f;
    Vector3 eyes = from + Vector3{0, chest, 0}, there = place + Vector3{0, chest, 0};
    RaycastHit wall;
    return Physics::OverlapSphere(there, body, MaskLayer::obstacal, Triggers::Pass).empty() &&
           !Physics::Raycast({eyes, (there - eyes).Normalized()}, (there - eyes).Length(), wall,
                             MaskLayer::obstacal, Triggers::Pass);
}

// The player hardly moves: the monster is drawn to where the timeline has it, and the eyes glide along. Where
// it has no room, that is the nearest place to a side.
void PlayerScene::Meet(bool fromBehind) {
    constexpr float seconds = 0.15f;
    Vector3 from = player->transform().position();
    Vector3 way = monster->transform().position() - from;
    way.y = 0;
    way = way.Length() > 0.01f ? way.Normalized() : player->transform().forward();
    float distance = timeline->playerPoint ? timeline->playerPoint->localPosition().Length() : 1;
    auto& stage = timeline->transform();
    for (float aside : {0, 20, -20, 40, -40, 60, -60, 90, -90, 0}) {
        Vector3 turned = Quaternion::Euler(0, aside, 0) * way;
        stage.position(from + turned * distance - Vector3{0, timeline->monsterPoint.y, 0});
        stage.rotation(Quaternion::LookRotation(fromBehind ? turned : -turned));
        if (HasRoom(from, stage.TransformPoint(timeline->monsterPoint))) break;
    }
    if (auto agent = monster->sceneObject().GetComponent<NavAgent>()) agent->enabled(false);
    Tweens::Move(monster->transform(), stage.TransformPoint(timeline->monsterPoint), seconds);
    Tweens::Rotate(monster->transform(), stage.rotation(), seconds);
    if (player->cameraCtrl) player->cameraCtrl->Glide(2 * seconds);
    GoToPoint();
}
void PlayerScene::StepBehind() {
    Meet(true);
}
void PlayerScene::Face() {
    Meet(false);
}

void PlayerScene::LetMonsterGo() {
    if (!monster) return;
    Vector3 place = timeline ? timeline->transform().TransformPoint(timeline->monsterPoint)
                             : monster->transform().position();
    Vector3 edge;
    auto agent = monster->sceneObject().GetComponent<NavAgent>();
    if (!agent) return;
    agent->enabled(true);
    if (!agent->Warp(place) && Navigation::FindEdge(place, 10, edge)) agent->Warp(edge);
}

void PlayerScene::ShowBody() {
    player->hands->TakeHands(Keeper::Scene, kind.with);
}
void PlayerScene::ShowHands() {
    player->hands->GiveHands(Keeper::Scene);
}
void PlayerScene::StandUp() {
    lastSquat = player->isSquat;
    player->Squat(false);
}
void PlayerScene::CrouchAgain() {
    if (lastSquat) player->Squat(true);
}

// Whoever else is near may still kneel where he looked. Alone with it, he keeps it before him, as high as he
// saw it, unless it has got up from its knees or came from aside.
void PlayerScene::LookAgain() {
    constexpr float aside = 45, near = 5;  // degrees, metres
    auto& body = player->transform();
    bool looksBack = kills && std::ranges::any_of(IMonsterCtrl::Living(), [&](auto& other) {
                         return other != monster && other->toPlayerDistance() < near;
                     });
    bool hasRisen = !kills && kind.type == TimeLineType::Exc;
    bool sawIt = Quaternion::Angle(lastHeading, body.localRotation()) < aside;
    if (player->cameraCtrl) player->cameraCtrl->Glide(0.3f);
    if (looksBack) body.localRotation(lastHeading);
    Tweens::Kill(*player->cameraRoot);
    player->cameraRoot->localRotation(looksBack || (sawIt && !hasRisen) ? lastPitch : Quaternion());
}

void PlayerScene::TellBegin() {
    Announce(Events::MonsterTimeLine, monster, kind.type);
}
void PlayerScene::TellEnd() {
    Announce(Events::MonsterEndTimeLine, monster, kind.type);
}
void PlayerScene::TellStoryEnd() {
    Announce(Events::StoryTimelineEnd, key);
}
void PlayerScene::TellAsker() {
    if (whenOver) whenOver();
}
void PlayerScene::Release() {
    player->inTimeline = false;
}
