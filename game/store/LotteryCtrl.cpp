#include "game/store/LotteryCtrl.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/values/RandomHelper.h"
#include "framework/data/LocalFileMgr.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/DataMgr.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/progression/MoneyInfo.h"
#include "game/progression/UnfinishedGrant.h"

using Project::Data::LuckyDrawData;
using Results = LotteryCtrl::Results;

// The first two are named crosswise on every device there is.
static constexpr const char *recordWeaponIdKey = "LotteryUI_BeforeDrawRecordTimes",
                            *recordTimesKey = "LotteryUI_BeforeDrawRecordWeaponId",
                            *minimumDrawTimesKey = "LotteryUI_MinimumRecordDrawTimes",
                            *streakKey = "AddUpQualityTimes";

Ref<WeaponEntity> LuckyDrawDataStruct::weapon() const {
    return WeaponManager::Find(luckyDrawData.RewardID);
}
int LuckyDrawDataStruct::quality() const {
    auto entity = weapon();
    return entity ? entity->weaponData.Quality : 0;
}

void LotteryCtrl::FillPool() {
    luckyDrawData = DataMgr::Instance().GetSqlService<LuckyDrawData>().tableList();
}

bool LotteryCtrl::UnEnoughDraw(int times) {
    auto tickets = MoneyInfo::GetMoneyEntity(MoneyType::LotteryOperators);
    return tickets && tickets->HasEnoughMoney(times);
}

float LotteryCtrl::Chance(const LuckyDrawData& row) {
    float sum = 0;
    for (auto& one : luckyDrawData) sum += std::max(one.randomWeight, 0.0f);
    return sum > 0 ? std::max(row.randomWeight, 0.0f) / sum : 0;
}

Results LotteryCtrl::GetDrawData(int times) {
    Results results;
    while (times-- > 0)
        if (int index = RandomHelper::RandomWeight(luckyDrawData); index >= 0)
            results.push_back({luckyDrawData[size_t(index)]});
    return results;
}

static std::vector<LuckyDrawData> RowsOf(const std::function<bool(const LuckyDrawDataStruct&)>& fits) {
    std::vector<LuckyDrawData> rows;
    for (auto& row : LotteryCtrl::luckyDrawData)
        if (fits({row})) rows.push_back(row);
    return rows;
}
static auto Is(int weapon) {
    return [=](const LuckyDrawDataStruct& one) { return one.luckyDrawData.RewardID == weapon; };
}
static auto HasQuality(int quality) {
    return [=](const LuckyDrawDataStruct& one) { return one.quality() == quality; };
}

// Any of the results makes way.
static void Replace(Results& results, const std::vector<LuckyDrawData>& rows) {
    results[size_t(Random::Range(0, int(results.size())))].luckyDrawData = RandomHelper::Random(rows);
}

// Whoever has the sword meanwhile is owed nothing: it would only take the place of a better one.
static bool IsOwed(const LotteryRules& rules) {
    auto sword = WeaponManager::Find(rules.beforeDrawWeaponId);
    return LocalFileMgr::GetInt(recordWeaponIdKey) != rules.beforeDrawWeaponId &&
           !(sword && sword->collectionStation() != CollectionStation::UnGet);
}

// The counters that change with this draw. They are kept once it is: a draw that is undone promises nothing.
using Counters = std::map<std::string, int>;

static Counters KeepPromises(Results& results, const LotteryRules& rules) {
    Counters changes;
    int times = int(results.size()), early = LocalFileMgr::GetInt(recordTimesKey);
    bool hasEarly = std::any_of(results.begin(), results.end(), Is(rules.beforeDrawWeaponId));
    if (early < rules.beforeDrawTimes) {
        if (!hasEarly && IsOwed(rules) && early + times >= rules.beforeDrawTimes) {
            Replace(results, RowsOf(Is(rules.beforeDrawWeaponId)));
            hasEarly = true;
        }
        changes[recordTimesKey] = early + times;
    }
    if (hasEarly) changes[recordWeaponIdKey] = rules.beforeDrawWeaponId;
    if (early < rules.beforeDrawTimes) return changes;
    int without = LocalFileMgr::GetInt(minimumDrawTimesKey) + times;
    if (std::any_of(results.begin(), results.end(), HasQuality(rules.minimumQuality))) {
        without = 0;
    } else if (without >= rules.minimumDrawTimes) {
        Replace(results, RowsOf(HasQuality(rules.minimumQuality)));
        without = 0;
    }
    changes[minimumDrawTimesKey] = without;
    return changes;
}

LotteryCtrl::Promise LotteryCtrl::NextPromise(const LotteryRules& rules) {
    int early = LocalFileMgr::GetInt(recordTimesKey);
    if (early < rules.beforeDrawTimes)
        return IsOwed(rules) ? Promise{true, rules.beforeDrawTimes - early} : Promise{false, 0};
    return {false, rules.minimumDrawTimes - LocalFileMgr::GetInt(minimumDrawTimesKey)};
}

static std::pair<int, int> Streak() {  // now, and the longest
    auto parts = ExtendUtil::Split(LocalFileMgr::GetString(streakKey), '/');
    if (parts.size() < 2) return {};
    return {ExtendUtil::ToInt(parts[0]), ExtendUtil::ToInt(parts[1])};
}
int LotteryCtrl::GetAddUpQualityTimes() {
    return Streak().second;
}

static void Give(LuckyDrawDataStruct& result) {
    auto weapon = result.weapon();
    if (!weapon) return;
    result.isFirstGet = weapon->collectionStation() == CollectionStation::UnGet;
    if (result.isFirstGet)
        weapon->GetReward(1, RewardFlag::None);
    else
        MoneyInfo::OwnMoney(MoneyType::Soul, float(result.luckyDrawData.Conversion),
                            RewardFlag::NoPiaoZi | RewardFlag::NoDouble);
}

static void CountStreak(const Results& results) {
    auto best = int(std::count_if(results.begin(), results.end(), HasQuality(3)));
    auto [now, longest] = Streak();
    now = best ? now + best : 0;
    LocalFileMgr::SetString(streakKey, std::to_string(now) + "/" + std::to_string(std::max(now, longest)));
}

static void CountDraws(const Results& results) {
    for (auto& result : results)
        if (result.quality() == 3) EventCenter::Dispatch(Events::LotteryGetGodQuality);
    EventCenter::Dispatch(Events::LotteryRecordTimes, int(results.size()));
}

Results LotteryCtrl::Draw(int times, const LotteryRules& rules) {
    if (luckyDrawData.empty()) FillPool();
    bool isLesson = !AboveFlow::completeTeaching(TeachingName::WeaponRandomTeaching);
    auto results = GetDrawData(times);
    // Whatever may be promised must be there before anybody pays.
    if (int(results.size()) != times || times < 1 || RowsOf(Is(rules.guideMustBeWeaponId)).empty() ||
        RowsOf(Is(rules.beforeDrawWeaponId)).empty() || RowsOf(HasQuality(rules.minimumQuality)).empty()) {
        Log::Error("the lottery's table lacks what it promises: nobody can draw");
        return {};
    }
    bool isPaid = false;
    Counters counters;
    DataMgr::Instance().Together([&] {
        isPaid = MoneyInfo::Spend(MoneySpendFlag::NotToShop, {{MoneyType::LotteryOperators, times}});
        if (!isPaid) return;
        if (isLesson)
            results[0] = {RowsOf(Is(rules.guideMustBeWeaponId))[0]};
        else
            counters = KeepPromises(results, rules);
        for (auto& result : results) Give(result);
        std::vector<Ref<PropEntity>> swords;
        for (auto& result : results)
            if (result.isFirstGet && result.weapon()) swords.push_back(result.weapon());
        UnfinishedGrant::Note(swords, counters);
        Guarded("who counts draws", [&] { CountDraws(results); });
    });
    if (!isPaid) return {};
    for (auto& [key, value] : counters) LocalFileMgr::SetInt(key, value);
    if (!isLesson) CountStreak(results);
    BattleController::Save();
    AnalyticsEvent::SendEvent(times == 1 ? AnalyticsType::DrawCard : AnalyticsType::DrawCardGroup, "", false);
    return results;
}
