#include "game/growth/tasks/DailyTasks.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/SpriteLoader.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/values/RandomHelper.h"
#include "framework/ui/Language.h"
#include "game/data/DataMgr.h"
#include "game/growth/tasks/Deeds.h"
#include "game/player/weapons/BulletEntity.h"
#include "game/player/weapons/Weapon.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/progression/Commercialize.h"
#include "game/progression/Offer.h"

using Project::Data::DailyTaskData;
using Project::Data::DailyTaskSaveData;

constexpr int tasksOfADay = 3, doubling = 33002, refreshing = 33003;

static auto Swings() {
    return Each(Events::OnWeaponFire,
                [](const Ref<Weapon>& weapon) { return weapon->weaponType == WeaponType::MeleeWeapon; });
}
static auto Uses(BulletType type) {
    return Each(Events::OnWeaponFire,
                [type](const Ref<Weapon>& weapon) { return weapon->bulletType() == type; });
}
static bool IsLimb(const Kill& kill) {
    auto type = kill.part ? kill.part->partType() : MonsterPartType::Body;
    return type == MonsterPartType::Arm || type == MonsterPartType::Leg;
}

const std::map<std::string, DailyTaskBase::Rule> DailyTaskBase::family{
    {"KillHead", Kills([](const Kill& kill) { return kill.isHeadShot(); })},
    {"BreakLimbs", Kills(IsLimb)},
    {"ArchorKiller", Kills([](const Kill& kill) { return kill.isBy(WeaponType::Thrown); })},
    {"Assassin", Kills([](const Kill& kill) { return kill.isSilent(); })},
    {"AdsWatch", Each(RewardBag::OnGetRewardBag, [](const Ref<RewardBag>& bag) { return bag->isAds(); })},
    {"BulletConsume", Uses(BulletType::Pistol)},
    {"BulletConsume1", Uses(BulletType::ShotGun)},
    {"SwordPractice", Swings()},
    {"BulletCreator", Each(Events::BulletCreat, [](int amount) { return amount > 0; })},
};

static int Choose(const std::string& weights) {
    return std::max(RandomHelper::RandomWeight(ExtendUtil::ToFloatArray(weights, '_')), 0);
}
static std::string At(const std::string& list, int index, char separator = '_') {
    auto all = ExtendUtil::Split(list, separator);
    return index < int(all.size()) ? all[size_t(index)] : "";
}

DailyTaskBase::DailyTaskBase(DailyTaskData row, int index) : dbData(std::move(row)), index(index) {
    int difficulty = Choose(dbData.rate), option = Choose(dbData.rewardRate);
    std::string id = At(dbData.reward, option), count = At(At(dbData.rewardCount, difficulty), option, '|');
    taskReward = {difficulty, ExtendUtil::ToInt(At(dbData.taskComplete, difficulty)),
                  Commercialize::GetRewardContent(ExtendUtil::ToInt(id), ExtendUtil::ToFloat(count)), id,
                  At(dbData.getDes, option)};
}

DailyTaskBase::DailyTaskBase(DailyTaskData row, const DailyTaskSaveData& save)
    : dbData(std::move(row)),
      taskReward{save.targetDifficulte, save.targetComleteCount,
                 Commercialize::GetRewardContent(ExtendUtil::ToInt(save.targetRewardID),
                                                 float(save.targetRewardCount)),
                 save.targetRewardID, save.getDes},
      station(TaskStation(save.targetStation)),
      currentCount(save.targetCurrentCount),
      index(save.targetIndex) {}

bool DailyTaskBase::TryAddCount(int n) {
    if (isComplete()) return false;
    currentCount = int(std::min<int64_t>(int64_t(currentCount) + n, taskReward.completeCount));
    if (isComplete())
        Switch(TaskStation::CompleteUnReward);
    else
        DailyTaskManager::Instance().Save();
    return isComplete();
}

void DailyTaskBase::Switch(TaskStation value) {
    station = value;
    DailyTaskManager::Instance().Save();
    DailyTaskManager::Instance().OnDailyTaskStationEvent(Ref<DailyTaskBase>(this), value);
    onSwitchStation();
}

void DailyTaskBase::Take(float amount) {
    Claim({taskReward.rewardContent}, amount, RewardFlag::None, [this] { Switch(TaskStation::Rewarded); });
}

bool DailyTaskBase::GetReward() {
    if (station != TaskStation::CompleteUnReward) return false;
    Take(1);
    return true;
}

// A new day that begins during the advertisement brings the plain reward: then only the other half is
// missing.
void DailyTaskBase::GetDoubleReward(std::function<void()> claimed) {
    if (station != TaskStation::CompleteUnReward) return;
    auto take = [self = Pin<DailyTaskBase>(this)] { self->Take(self->redPointIsOn() ? 2 : 1); };
    Offer::Ask({.id = ExtendUtil::ToInt(DataMgr::CommonData(doubling)), .deed = take},
               [claimed](auto&) { claimed(); });
}

std::string DailyTaskBase::GetText(const std::string& type) {
    auto& count = taskReward.rewardContent;
    if (type == "Title") return Language::GetContent(dbData.taskName);
    if (type == "Des")
        return ExtendUtil::Format(Language::GetContent(dbData.taskContent), {taskReward.completeCount});
    if (type == "GetDes")
        return ExtendUtil::Format(Language::GetContent(taskReward.getDes), {count->finalCount});
    return "";
}

void DailyTaskBase::GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) {
    SpriteLoader::LoadIcon(dbData.icon + LitEnding(type), std::move(callback), true);
}

void DailyTaskManager::Init(const Pin<AsyncLoadProcess>&) {
    auto& self = Instance();
    self.Restore();
    self.OnNewDay();
    if (self.DailyTasks.empty()) self.RefreshNewTask();
    TimeHelper::onNewDay.Add({&self, &DailyTaskManager::OnNewDay});
}

void DailyTaskManager::OnNewDay() {
    TimeHelper::IsNewDay("DailyTask", [this] { RefreshNewTask(); });
}

static Pin<DailyTaskBase> Made(const DailyTaskData& row, const auto& from) {
    auto known = DailyTaskBase::family.find(row.field);
    if (known == DailyTaskBase::family.end()) {
        GameDebug::LogError("DailyTask is Null", row.field);
        return nullptr;
    }
    auto task = New<DailyTaskBase>(row, from);
    known->second(*task);
    task->Register();
    return task;
}

void DailyTaskManager::Restore() {
    for (auto& saved : DataMgr::Instance().GetSqlService<DailyTaskSaveData>().tableList()) {
        auto row = DataMgr::Instance().GetSqlService<DailyTaskData>().WhereID(saved.targetID);
        if (!row)
            GameDebug::LogError("DailyTask connot be null", saved.ID);
        else if (auto task = Made(*row, saved))
            DailyTasks.push_back(task);
    }
}

// Nobody is asked for a talisman that he doesn't have.
static bool CanBeDone(const DailyTaskData& row) {
    auto& all = WeaponManager::weaponAllEntitys;
    return row.field != "BulletConsume1" || std::any_of(all.begin(), all.end(), [](auto& one) {
               return one.second->isGet() && one.second->weaponData.ammoType == int(BulletType::ShotGun);
           });
}

static std::vector<DailyTaskData> Rows(const std::function<bool(const DailyTaskData&)>& fits) {
    return DataMgr::Instance().GetSqlService<DailyTaskData>().WhereList(
        [&](auto& row) { return fits(row) && CanBeDone(row); });
}

// Those that come every day, unless nobody could choose others.
void DailyTaskManager::RefreshNewTask() {
    auto offer = Commercialize::GetRewardBag(ExtendUtil::ToInt(DataMgr::CommonData(refreshing)));
    bool canChoose = !offer || offer->iapState() != IapState::Invalid;
    auto rows =
        canChoose ? Rows([](auto& row) { return row.autoMustShow == 1; }) : std::vector<DailyTaskData>();
    auto others = Rows([](auto& row) { return row.autoMustShow != 1; });
    for (auto& row : RandomHelper::Random(others, tasksOfADay - int(rows.size()))) rows.push_back(row);
    Replace(rows);
}

void DailyTaskManager::BuyNewTask() {
    Offer::Ask({.id = ExtendUtil::ToInt(DataMgr::CommonData(refreshing)),
                .deed = [self = Ref<DailyTaskManager>(this)] {
                    if (self)
                        self->Replace(RandomHelper::Random(Rows([](auto&) { return true; }), tasksOfADay));
                }});
}

// What was reached and not claimed comes by itself.
void DailyTaskManager::Replace(const std::vector<DailyTaskData>& rows) {
    DataMgr::Instance().Together([&] {
        for (auto& task : DailyTasks) {
            task->UnRegister();
            task->GetReward();
        }
        DailyTasks.clear();
        for (auto& row : rows)
            if (auto task = Made(row, int(DailyTasks.size()))) DailyTasks.push_back(task);
        Save();
    });
    OnRefreshDailyTaskEvent();
}

void DailyTaskManager::Save() {
    auto& table = DataMgr::Instance().GetSqlService<DailyTaskSaveData>();
    auto known = table.tableList(), rows = DailyTaskSaveData::GetSaveData(DailyTasks);
    DataMgr::Instance().Together([&] {
        for (size_t i = 0; i < rows.size(); i++) {
            if (i < known.size())
                rows[i].ID = known[i].ID, table.Update(rows[i]);
            else
                table.Insert(rows[i]);
        }
        for (size_t i = rows.size(); i < known.size(); i++) table.Delete(Column("ID") == known[i].ID);
    });
}

std::vector<Ref<IRedPoint>> DailyTaskManager::Dots() const {
    std::vector<Ref<IRedPoint>> dots;
    for (auto& one : DailyTasks) dots.push_back(Ref<DailyTaskBase>(one));
    return dots;
}
