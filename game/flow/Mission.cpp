#include "game/flow/Mission.h"

#include "framework/core/events/Announce.h"
#include "framework/core/events/GlobleTrigger.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/loading/SpriteLoader.h"
#include "framework/core/run/EndOfRun.h"
#include "framework/ui/Language.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveTables.h"
#include "game/flow/AboveFlow.h"

using Project::Data::MissionData;
using Project::Data::MissionSaveData;

static SqlService<MissionSaveData>& Saves() {
    return DataMgr::Instance().GetSqlService<MissionSaveData>();
}

static std::optional<MissionSaveData> SavedRow(int mission) {
    return Saves().Where([=](const MissionSaveData& row) { return row.missionID == mission; });
}

void Mission::Init(Pin<AsyncLoadProcess>) {
    auto forget = [] {
        for (auto& mission : missionList) mission->iap = nullptr;  // which holds the mission, too
        missionList.clear();
    };
    forget();
    EndOfRun::Add(forget);
    for (auto& row : DataMgr::Instance().GetSqlService<MissionData>().tableList())
        missionList.push_back(New<Mission>(row));
    if (auto first = FirstMission(); first && first->station() == CommonStation::Locked)
        first->PlayingMission(true);
    // A night may have been won when nothing opened the next one yet.
    for (auto& mission : missionList)
        if (auto before = Find(mission->dbData.unlockMission); before && before->isComplete())
            mission->Unlocked(false);
}

Mission::Mission(MissionData row) : dbData(std::move(row)), difficulte(GameDifficulte(dbData.difficulte)) {
    if (auto saved = SavedRow(dbData.ID)) state = CommonStation(saved->station);
}

Ref<Mission> Mission::FirstMission() {
    for (auto& mission : missionList)
        if (mission->dbData.unlockMission == 0) return mission;
    return {};
}

Ref<Mission> Mission::Find(int id) {
    for (auto& mission : missionList)
        if (mission->dbData.ID == id) return mission;
    return {};
}

int Mission::GetMaxCompleteMissionID() {
    int highest = 0;
    for (auto& mission : missionList)
        if (mission->isComplete()) highest = std::max(highest, mission->dbData.ID);
    return highest;
}

float Mission::time() const {
    auto saved = SavedRow(dbData.ID);
    return saved ? saved->crossTime : 0;
}

Pin<IRewardObject> Mission::unlockIap() {
    if (!iap) iap = AboveFlow::getRewardBag(dbData.unlockIap);
    return iap;
}

void Mission::Switch(CommonStation value) {
    state = value;
    onSwitchStation();
}

void Mission::SaveStation() {
    auto saved = SavedRow(dbData.ID);
    if (!saved) {
        Saves().Insert({0, dbData.ID, int(state), 0});
        return;
    }
    saved->station = int(state);
    Saves().Update(*saved);
}

void Mission::PlayingMission(bool force) {
    if (state != CommonStation::Running && !force) return;
    Switch(CommonStation::Playing);
    SaveStation();
}

void Mission::RunningMission() {
    Switch(CommonStation::Running);
    SaveStation();
}

void Mission::Unlocked(bool trigger) {
    if (state != CommonStation::Locked) return;
    Switch(CommonStation::Unlocked);
    SaveStation();
    if (trigger && difficulte != GameDifficulte::Normal) GlobleTrigger::AddTrigger("MissionComplete", {this});
}

void Mission::Complete(float time) {
    if (state == CommonStation::Locked || state == CommonStation::Unlocked) return;
    bool first = !isComplete();
    Switch(first ? CommonStation::NewComplete : CommonStation::Complete);
    // A night is won once: what follows from that can't be made up for later.
    DataMgr::Instance().Together([&] {
        if (auto saved = SavedRow(dbData.ID)) {
            bool better = time < saved->crossTime || saved->crossTime == 0;
            // The state of a replay is kept only with a better time; that of the first completion always.
            if (first || better) saved->station = int(state);
            if (better) saved->crossTime = time;
            if (first || better) Saves().Update(*saved);
        } else {
            Saves().Insert({0, dbData.ID, int(state), time});
        }
        if (!first) return;
        for (auto& mission : missionList)
            if (mission->dbData.unlockMission == dbData.ID) mission->Unlocked(true);
        Announce(Events::CompleteMission, Ref<Mission>(this));
    });
}

std::string Mission::path() const {
    return "LevelEditor/" + std::to_string(dbData.ID) + ".asset";
}
bool Mission::exists() const {
    return !Assets::Find(path()).empty();
}

void Mission::LoadEditor(EnterNodeType type, std::function<void(const Pin<MissionGraph>&)> callback) {
    AssetLoad::LoadAsset<MissionGraph>(path(), [=, this, self = Pin<Mission>(this)](auto& graph) {
        editorData = graph;
        if (editorData) {
            editorData->InitNodeStation(type);
            if (editorData->GetFirstNode()) editorData->LoadEditor(type);
        }
        if (callback) callback(editorData);
    });
}

NodeStation Mission::GetNodeStation(int id) const {
    auto node = editorData ? editorData->GetNode(id) : Ref<TaskNode>();
    return node ? node->station : NodeStation::Locked;
}

float Mission::GetReward(float, RewardFlag) {
    RunningMission();
    return 1;
}

// "Picture": what its slip in the menu shows.
void Mission::GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) {
    SpriteLoader::LoadIcon(type == "Picture" ? "level-" + std::to_string(dbData.ID) : dbData.icon,
                           std::move(callback), true);
}

std::string Mission::GetText(const std::string& type) {
    if (type == Title) return Language::GetContent(dbData.title);
    if (type == Des) return Language::GetContent(dbData.des);
    if (type == unlockDes) return Language::GetContent(dbData.unlockDes);
    return "";
}
