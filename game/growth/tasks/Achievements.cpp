/*
 * Keeps the count, the present tier and the saved state of each achievement. A tier goes from
 * UnComplete to CompleteUnReward when the count reaches its target, and to Rewarded when it is
 * claimed. Counts come in through TryAddCount and TryQuantityReset and end in Counted, which moves
 * the tier on or just saves. A change of station goes through AchievementReward::station, so that
 * the achievement can step on and save before others are told; only loading sets it directly.
 */
#include "game/growth/tasks/Achievements.h"

#include <algorithm>
#include <climits>

#include "framework/core/loading/SpriteLoader.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/Language.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/DataMgr.h"
#include "game/progression/Commercialize.h"

using Project::Data::AchievementData;
using Project::Data::AchievementSaveData;

// Pairs ids and counts by position: "7_8" with "100_2" gives 100 of reward 7 and 2 of reward 8. An
// id without a count, or a count without an id, is dropped.
static std::vector<Pin<RewardContent>> Lines(const AchievementData& row) {
    auto ids = ExtendUtil::Split(row.reward, '_'), counts = ExtendUtil::Split(row.rewardCount, '_');
    std::vector<Pin<RewardContent>> lines;
    for (size_t i = 0; i < std::min(ids.size(), counts.size()); i++)
        lines.push_back(
            Commercialize::GetRewardContent(ExtendUtil::ToInt(ids[i]), ExtendUtil::ToFloat(counts[i])));
    return lines;
}

// The rewards are read from dbData because the row has been moved away by then. This relies on
// dbData being declared before reward in the class.
AchievementReward::AchievementReward(AchievementData row, const Ref<AchievementBase>& achievement)
    : dbData(std::move(row)), achievement(achievement), reward(Lines(dbData)) {}

bool AchievementReward::isComplete() const {
    return achievement->currentCount >= dbData.targetCount;
}

void AchievementReward::station(TaskStation value) {
    _station = value;
    // The achievement comes first, so listeners find it already saved and on its next tier. If
    // that next tier is reached at once, its own event is raised before this one.
    achievement->OnRewardChanged(*this, value);
    onStationChanged(Ref<AchievementReward>(this), value);
}

float AchievementReward::GetReward(float amount, RewardFlag flag) {
    // Guards against a second claim. The tier turns Rewarded in the callback given to Goal::Claim,
    // not here.
    if (_station != TaskStation::CompleteUnReward) return 0;
    Goal::Claim(reward, amount, flag, [this] { station(TaskStation::Rewarded); });
    AnalyticsEvent::SendEvent(AnalyticsType::AchievementGet, std::to_string(dbData.ID), false);
    return amount;
}

std::string AchievementReward::GetText(const std::string& type) {
    if (reward.empty()) return "";
    std::string text = reward[0]->GetText(type);
    for (size_t i = 1; i < reward.size() && type == "GetDes"; i++) text += "\n" + reward[i]->GetText(type);
    return text;
}

void AchievementReward::GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) {
    if (!reward.empty()) reward[0]->GetIcon(type, std::move(callback));
}

// What was claimed stays claimed, also when a later version asks for more or adds a tier at the end.
void AchievementBase::Init() {
    auto row = DataMgr::Instance().GetSqlService<AchievementSaveData>().Where(
        [this](auto& one) { return one.type == field; });
    if (row) saved = *row;
    saved.type = field;
    // The counts must be in place before the tiers are made, as isComplete() below reads
    // currentCount.
    currentCount = saved.currentCount, disCount = saved.disCount;
    auto tiers = DataMgr::Instance().GetSqlService<AchievementData>().WhereList(
        [this](auto& one) { return one.field == field; });
    for (auto& tier : tiers) {
        auto& made = *allReward.emplace_back(New<AchievementReward>(tier, Ref<AchievementBase>(this)));
        // Relies on IDs rising along the chain. With currId 12 saved and not complete, tiers 10
        // and 11 are Rewarded, while 12 and later ones are judged by the count.
        if (row && (tier.ID < row->currId || (tier.ID == row->currId && row->complete)))
            made._station = TaskStation::Rewarded;
        else if (made.isComplete())
            made._station = TaskStation::CompleteUnReward;
        // Without a save the chain starts at the tier that has none before it. If no tier matches,
        // the present one stays empty and counting does nothing.
        if (!_currReward && (row ? tier.ID == row->currId : tier.lastid == 0)) _currReward = Ref(made);
    }
}

void AchievementBase::InitPreReward() {
    for (auto& tier : allReward)
        if (tier->dbData.lastid)
            tier->lastReward = AchievementManager::Instance().FindReward(tier->dbData.lastid);
    // A chain saved as finished may have gained a tier since; this steps on to it.
    if (_currReward && _currReward->station() == TaskStation::Rewarded) NextReward();
    // What is wholly claimed need not listen to events any more.
    if (!isComplete()) Register();
}

bool AchievementBase::isComplete() const {
    return std::all_of(allReward.begin(), allReward.end(),
                       [](auto& tier) { return tier->station() == TaskStation::Rewarded; });
}

bool AchievementBase::redPointIsOn() const {
    return _currReward && _currReward->station() == TaskStation::CompleteUnReward;
}

bool AchievementBase::isHidden() const {
    return _currReward && _currReward->dbData.hide == 1 && _currReward->station() == TaskStation::UnComplete;
}

// Adds in 64 bits, so a full count stays at INT_MAX instead of overflowing, and 5 with -8 gives 0.
static int Sum(int a, int b) {
    return int(std::clamp<int64_t>(int64_t(a) + b, 0, INT_MAX));
}

bool AchievementBase::TryAddCount(int n) {
    if (!_currReward) return false;
    int shown = Sum(disCount, n);
    if (shown > currentCount) currentCount = Sum(currentCount, n);
    disCount = shown;
    return Counted();
}

// Leaves currentCount alone, so starting anew cannot take back a tier that was reached.
bool AchievementBase::TryQuantityReset(int n) {
    if (!_currReward) return false;
    disCount = n;
    return Counted();
}

// Returns whether the present tier's target is met, also when it was met before this call. A
// change of station saves by itself, hence the plain save only in the other case.
bool AchievementBase::Counted() {
    bool isReached = _currReward->isComplete();
    if (isReached && _currReward->station() == TaskStation::UnComplete)
        _currReward->station(TaskStation::CompleteUnReward);
    else
        SaveToLocal();
    if (isComplete()) UnRegister();
    return isReached;
}

void AchievementBase::OnRewardChanged(AchievementReward& tier, TaskStation station) {
    // Stepping on comes before saving, so that the saved currId names the new tier.
    if (station == TaskStation::Rewarded && Ref(tier) == _currReward) NextReward();
    SaveToLocal();
    onSwitchStation();
}

void AchievementBase::NextReward() {
    for (auto& tier : allReward)
        if (tier->lastReward && tier->lastReward == _currReward) return currReward(tier);
    // At the end of the chain the last tier stays, and is announced again so that listeners see it
    // claimed. A copy is passed because currReward assigns to _currReward.
    currReward(Ref(_currReward));
}

void AchievementBase::currReward(const Ref<AchievementReward>& tier) {
    _currReward = tier;
    // The count may already be past the next target: with targets 10 and 20 and a count of 25,
    // claiming the first makes the second claimable at once.
    if (tier->isComplete() && tier->station() == TaskStation::UnComplete)
        tier->station(TaskStation::CompleteUnReward);
    AchievementManager::Instance().onChangeReward(Ref<AchievementBase>(this), tier);
}

// Needs a present tier; the counting methods return early without one.
void AchievementBase::SaveToLocal() {
    auto& table = DataMgr::Instance().GetSqlService<AchievementSaveData>();
    saved.currentCount = currentCount, saved.disCount = disCount;
    saved.currId = _currReward->dbData.ID, saved.complete = isComplete();
    if (saved.ID && table.WhereID(saved.ID))  // a change that failed as a whole took it along
        table.Update(saved);
    else
        table.Insert(saved);
}

std::string AchievementBase::GetText(const std::string& type) {
    if (!_currReward) return "";
    auto& row = _currReward->dbData;
    if (type == "Title") return Language::GetContent(row.title);
    // The shown count stops at the target, so 130 of 100 reads as 100.
    if (type == "Des")
        return ExtendUtil::Format(Language::GetContent(row.des),
                                  {std::clamp(disCount, 0, row.targetCount), row.targetCount});
    if (type == "GetDes" && !_currReward->reward.empty())
        return ExtendUtil::Format(Language::GetContent(row.getDes), {_currReward->reward[0]->finalCount});
    return "";
}

void AchievementBase::GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) {
    std::string key = isHidden() ? "CJ_Yincang" : _currReward ? _currReward->dbData.icon : "";
    SpriteLoader::LoadIcon(key + LitEnding(type), std::move(callback), true);
}

void AchievementManager::Init(const Pin<AsyncLoadProcess>&) {
    auto& all = Instance().Achievements;
    for (auto& row : DataMgr::Instance().GetSqlService<AchievementData>().tableList()) {
        // A chain has several rows with one field, and the first of them makes the achievement for
        // all.
        if (Instance().Find(row.field)) continue;
        auto known = AchievementBase::family.find(row.field);
        if (known == AchievementBase::family.end()) {
            GameDebug::LogError("成就缺失", row.field);
            continue;
        }
        auto& made = all.emplace_back(New<AchievementBase>(row.field));
        // Rules first, then the saved counts; InitPreReward registers the goal later, when its
        // state is complete.
        for (auto& rule : known->second) rule(*made);
        made->Init();
    }
    // Needs a loop of its own, because FindReward searches the tiers of all achievements.
    for (auto& one : all) one->InitPreReward();
}

Ref<AchievementReward> AchievementManager::FindReward(int id) const {
    for (auto& one : Achievements)
        for (auto& tier : one->allReward)
            if (tier->dbData.ID == id) return tier;
    return {};
}

Ref<AchievementBase> AchievementManager::Find(const std::string& field) const {
    for (auto& one : Achievements)
        if (one->field == field) return one;
    return {};
}

// Changes the station but not the count. The next tier is still judged by the real count, and an
// unlocked tier that was not claimed is UnComplete again after loading.
void AchievementManager::GMUnlockAchievement() {
    for (auto& one : Achievements)
        if (auto tier = one->currReward(); tier && tier->station() == TaskStation::UnComplete)
            tier->station(TaskStation::CompleteUnReward);
}

std::vector<Ref<IRedPoint>> AchievementManager::Dots() const {
    std::vector<Ref<IRedPoint>> dots;
    for (auto& one : Achievements) dots.push_back(Ref<AchievementBase>(one));
    return dots;
}
