#include "game/props/map/MapCtrl.h"

#include <algorithm>

#include "engine/navigation/Navigation.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/values/ExtendLists.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/data/LocalFileMgr.h"
#include "game/data/SaveStore.h"
#include "game/flow/AboveFlow.h"
#include "game/player/Player.h"
#include "game/props/PropsCreator.h"
#include "game/props/map/Crossings.h"

constexpr const char *errandsKey = "ErrandsDone", *errandList = "Config/MapMainLineConfig.asset";

bool MapMainLineConfig::MapMianLineNode::isThrough() const {
    return LocalFileMgr::GetInt(boosNameKey) == 1;
}

void MapCtrl::BattlePrepare(EnterNodeType type) {
    enterType = type;
    MapPiece::onStart.Remove({this, &MapCtrl::Draw});  // it may begin twice
    MapPiece::onStart.Add({this, &MapCtrl::Draw});
}

void MapCtrl::OnRestart(EnterNodeType) {
    knowsErrands = false;
    AssetLoad::LoadAsset<MapMainLineConfig>(errandList, [self = Ref<MapCtrl>(this)](auto& loaded) {
        if (self) self->config = loaded;  // who wakes first of all looks where they lead
    });
    auto visited = [](const char* key) { return [key] { LocalFileMgr::SetInt(key, 1); }; };
    auto show = [this](bool isShow) {
        return [self = Ref<MapCtrl>(this), isShow] {
            if (self) self->ControlMainSignEffectShow(isShow);
        };
    };
    Listen(1043, visited(MapUiFirstEnterMuxueKey));
    Listen(1041, visited(MapUiFirstEnterDongxueKey));
    Listen(1093, show(false));
    Listen(1039, show(true));
    EventCenter::Register(Events::GameTeachComplete, {this, &MapCtrl::OnTeachComplete});
    loadMainSignEvent = Step(&MapCtrl::LoadMainSignEvent);
}

void MapCtrl::Listen(int eventId, std::function<void()> answer) {
    EventTools::Handler handler = [answer = std::move(answer)](auto&, auto&) { answer(); };
    EventTools::ReceiveEvent(eventId, handler);
    listening.emplace_back(eventId, handler);
}

// Signs appear when they are loaded, but whatever ends an errand is heard from the beginning.
void MapCtrl::LoadMainSignEvent() {
    loadMainSignEvent = nullptr;
    CreateSceneSignEffect();
    AssetLoad::LoadAsset<MapMainLineConfig>(errandList, [self = Ref<MapCtrl>(this)](auto& loaded) {
        if (!self) return;
        if (loaded) self->LoadObjectives();
        BattleController::NextFinishAction("loadMainSignEvent");
    });
}

const std::vector<MapCtrl::Node>& MapCtrl::Errands() const {
    static const std::vector<Node> none;
    return config ? config->MapMainLineData(BattleController::missionId()) : none;
}

// What was done after the last save isn't done any more. Saves of earlier versions know less of errands, but
// things tell what was done with them.
void MapCtrl::RecallErrands() {
    auto done = ExtendUtil::Split(SaveStore::Read(errandsKey).value_or(""), ' ');
    for (auto& node : Errands()) {
        bool isDone = ExtendUtil::Contains(done, node.boosNameKey) ||
                      std::any_of(PropsCreator::editorList.begin(), PropsCreator::editorList.end(),
                                  [&](auto& creator) { return creator->HasSent(node.eventID); });
        LocalFileMgr::SetInt(node.boosNameKey, isDone);
    }
}

// Whoever has come further, by whatever way, did without them.
void MapCtrl::EndErrandsBehind() {
    auto mission = BattleController::GetCurMission();
    if (!mission || !mission->editorData) return;
    for (auto& task : mission->editorData->TaskNodes())
        for (auto& node : Errands())
            if (node.until == task->name && task->station != NodeStation::Locked)
                LocalFileMgr::SetInt(node.boosNameKey, 1);
}

void MapCtrl::OnNodeEnter(NodeBase&, EnterNodeType) {
    if (!config) return;  // else they come with it
    EndErrandsBehind();
    ShowMainLineSignEffect();
}

void MapCtrl::KnowErrands() {
    if (!config || std::exchange(knowsErrands, true)) return;
    if (enterType == EnterNodeType::FromSave) RecallErrands();
    if (enterType == EnterNodeType::Restart)
        for (auto& node : Errands()) LocalFileMgr::SetInt(node.boosNameKey, 0);
    EndErrandsBehind();
}

void MapCtrl::LoadObjectives() {
    KnowErrands();
    for (auto& node : Errands())
        Listen(node.eventID, [self = Ref<MapCtrl>(this), key = node.boosNameKey] {
            LocalFileMgr::SetInt(key, 1);
            if (self) self->ShowMainLineSignEffect();
        });
    ShowMainLineSignEffect();
}

const MapCtrl::Node* MapCtrl::currentShowMainSignNode() const {
    for (auto& node : Errands())
        if (!node.isThrough()) return &node;
    return nullptr;
}

std::optional<Vector3> MapCtrl::MainSignPlace() const {
    auto* node = currentShowMainSignNode();
    if (!Obj_MainLineSign || !node || !node->isShowByNode) return {};
    return Obj_MainLineSign->transform().position();
}

// Nobody has an errand before the old woman has told him of it.
void MapCtrl::ShowMainLineSignEffect() {
    latestSign++;
    if (Obj_MainLineSign) AssetLoad::Destroy(Obj_MainLineSign->sceneObject());
    Obj_MainLineSign = {};
    auto* node = currentShowMainSignNode();
    if (node && AboveFlow::completeTeaching(TeachingName::PoPoAnim)) CreateMainLineSignEffect(*node);
}

void MapCtrl::CreateMainLineSignEffect(const Node& node) {
    AssetLoad::LoadSceneObject<MapSceneSignTriggerHide>(
        "SceneSignEffect/" + node.effectName + ".prefab", BattleController::root(),
        [self = Ref<MapCtrl>(this), node, asked = latestSign](auto& sign) {
            if (!sign) return;
            if (!self || asked != self->latestSign) return AssetLoad::Destroy(sign->sceneObject());
            self->Obj_MainLineSign = sign;
            if (auto box = sign->sceneObject().template GetComponent<BoxCollider>())
                box->center = node.boxColliderCenter, box->size = node.boxColliderSize;
            sign->transform().position(node.effectPosition);
            self->PlaceMainSign();
            self->ControlMainSignEffectShow(true);
        });
}

// Over the errand itself, or over what one gets there by. Before, over each way back that he has to take.
Vector3 MapCtrl::HangingPlace(const Node& node, const Vector3& from) const {
    constexpr float aside = 5, reached = 2.5f;  // metres
    Vector3 goal = Crossings::Toward(from, node.effectPosition).value_or(node.effectPosition), next = goal;
    auto direct = Crossings::Walk(from, goal);
    if (!direct) return goal;
    float nearest = *direct;
    for (auto& former : Errands()) {
        if (&former > &node) break;
        if (former.wayBack == Vector3()) continue;
        auto there = Crossings::Walk(from, former.wayBack), on = Crossings::Walk(former.wayBack, goal);
        if (!there || !on || *there < reached || *there > nearest) continue;
        bool isBehind = *there + *on - *direct > std::min(aside, *there);  // him, or not on his way
        if (!isBehind) nearest = *there, next = former.wayBack;
    }
    return next;
}

std::optional<Vector3> MapCtrl::WayOn() {
    KnowErrands();  // who has just come back wakes before its sign is made
    auto* node = currentShowMainSignNode();
    bool isWanted = node && node->isShowByNode && AboveFlow::completeTeaching(TeachingName::PoPoAnim);
    if (!isWanted || isInSpecialArea()) return {};
    return Navigation::isGrowing() ? node->effectPosition
                                   : HangingPlace(*node, Player::player->transform().position());
}

void MapCtrl::PlaceMainSign() {
    auto* node = currentShowMainSignNode();
    if (!Obj_MainLineSign || !node || !Player::player || Navigation::isGrowing()) return;
    auto place = HangingPlace(*node, Player::player->transform().position());
    if (place != Obj_MainLineSign->transform().position()) Obj_MainLineSign->transform().position(place);
}

// A death, a boat or a charm may have put the player anywhere.
void MapCtrl::OnUpdate() {
    constexpr double pause = 1;
    if (Time::sinceStart() < nextLook) return;
    nextLook = Time::sinceStart() + pause;
    PlaceMainSign();
}

void MapCtrl::ControlMainSignEffectShow(bool isShow) {
    auto* node = currentShowMainSignNode();
    if (Obj_MainLineSign)
        Obj_MainLineSign->sceneObject().SetActive(isShow && node && node->isShowByNode &&
                                                  mainLineSignIsAffirm && !isInSpecialArea());
}

void MapCtrl::RefreshMainLineSignIsAffirm(bool isAffirm) {
    mainLineSignIsAffirm = isAffirm;
    ControlMainSignEffectShow(isAffirm);
}

bool MapCtrl::isInSpecialArea() {
    return World::activeScene().name == "Scenes_00_day";
}

void MapCtrl::CreateSceneSignEffect() {
    auto voter = New<Voter>(signCount, [self = Ref<MapCtrl>(this)] {
        if (self) self->ReadData();
    });
    for (int i = 0; i < signCount; i++)
        AssetLoad::LoadSceneObject<MapSceneSignTriggerHide>(
            "SceneSignEffect/biaoji_wanjia0" + std::to_string(i + 1) + ".prefab", BattleController::root(),
            [=, self = Ref<MapCtrl>(this)](auto& sign) {
                if (sign) {
                    sign->sceneObject().SetActive(false);
                    sign->signIndex = i;
                    if (self) self->Obj_SignEffectGroup[i] = sign;
                }
                voter->Add();
            });
}

// "True[_0=(12.5, 0.0, -3.2)_3=(40.1, 0.0, 7.0)"
void MapCtrl::ReadData() {
    isRead = true;
    auto text = SaveStore::Read(*this);
    if (!text || text->empty()) return;
    auto parts = ExtendUtil::Split(*text, '[');
    RefreshMainLineSignIsAffirm(ExtendUtil::ToBool(parts[0]));
    if (parts.size() < 2) return;
    for (auto& one : ExtendUtil::Split(parts[1], '_')) {
        auto pair = ExtendUtil::Split(one, '=');
        if (pair.size() != 2) continue;
        int index = ExtendUtil::ToInt(pair[0]);
        if (index < 0 || index >= signCount || !Obj_SignEffectGroup[index]) continue;
        Obj_SignEffectGroup[index]->transform().position(ExtendUtil::ToVector(pair[1]));
        Obj_SignEffectGroup[index]->sceneObject().SetActive(true);
    }
}

std::string MapCtrl::localFileName() const {
    return SaveStore::savePath;
}

std::string MapCtrl::GetWriteDate() {
    std::string text = mainLineSignIsAffirm ? "True[" : "False[";
    for (int i = 0; i < signCount; i++)
        if (auto place = SignPlace(i)) {
            char line[96];
            snprintf(line, sizeof line, "_%d=(%.1f, %.1f, %.1f)", i, place->x, place->y, place->z);
            text += line;
        }
    return text;
}

void MapCtrl::Save() {
    if (isRead) SaveStore::Write(*this);
    std::string done;
    for (auto& node : Errands())
        if (node.isThrough()) done += node.boosNameKey + " ";
    if (config) SaveStore::Write(errandsKey, done, localGroup());
}

std::optional<Vector3> MapCtrl::SignPlace(int index) const {
    auto& sign = Obj_SignEffectGroup[index];
    if (!sign || !sign->sceneObject().activeSelf()) return {};
    return sign->transform().position();
}

void MapCtrl::SetSign(int index, Vector3 place) {
    auto& sign = Obj_SignEffectGroup[index];
    if (!sign) return;
    Vector3 ground;
    if (Player::player) place.y = Player::player->transform().position().y;
    if (Navigation::FindNearest(place, 6, ground)) place.y = ground.y;
    sign->transform().position(place);
    sign->sceneObject().SetActive(true);
}

void MapCtrl::CancelCurrentTriggerSignEffect(int index) {
    if (auto& sign = Obj_SignEffectGroup[index]) sign->sceneObject().SetActive(false);
}

int MapCtrl::FiltrateSpaceSign() const {
    for (int i = 0; i < signCount; i++)
        if (!SignPlace(i)) return i;
    return -1;
}

void MapCtrl::ExitBattle(OutGameStation) {
    for (auto& [id, handler] : std::exchange(listening, {})) EventTools::UnReceiveEvent(id, handler);
}
