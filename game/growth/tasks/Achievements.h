#pragma once

#include <map>

#include "framework/core/run/Singleton.h"
#include "framework/core/waits/AsyncLoadProcess.h"
#include "game/data/MissionTables.h"
#include "game/data/SaveTables.h"
#include "game/growth/tasks/Goal.h"

class AchievementBase;

// One tier of an achievement: a count to reach, and a reward that is claimed once.
class AchievementReward : public Object, public IRewardObject {
public:
    const char* ClassName() const override { return "AchievementReward"; }

    AchievementReward(Project::Data::AchievementData row, const Ref<AchievementBase>& achievement);
    const Project::Data::AchievementData dbData;
    const Ref<AchievementBase> achievement;
    const std::vector<Pin<RewardContent>> reward;
    Ref<AchievementReward> lastReward;  // the tier before

    static inline Event<const Ref<AchievementReward>&, TaskStation> onStationChanged;
    TaskStation station() const { return _station; }
    void station(TaskStation value);

    bool isComplete() const;  // the count is reached
    int stationCode() const override { return _station == TaskStation::CompleteUnReward ? 0 : 1; }
    float GetReward(float amount, RewardFlag flag) override;  // nothing unless it waits to be claimed
    // Of its first line; "GetDes" tells of all.
    std::string GetText(const std::string& type) override;
    void GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) override;

private:
    friend class AchievementBase;
    TaskStation _station = TaskStation::UnComplete;
};

// What the player reaches over all levels and runs: a chain of tiers, the rows of AchievementData with the
// same `field`. What counts stands in AchievementFamily.cpp under that name.
class AchievementBase : public Goal {
public:
    using Rule = std::function<void(AchievementBase&)>;
    static const std::map<std::string, std::vector<Rule>> family;

    const char* ClassName() const override { return "AchievementBase"; }

    explicit AchievementBase(std::string field) : field(std::move(field)) {}
    void Init();           // as it was saved
    void InitPreReward();  // when all achievements are there
    const std::string field;

    std::vector<Pin<AchievementReward>> allReward;
    const Ref<AchievementReward>& currReward() const { return _currReward; }
    int currentCount = 0;  // reaches tiers, and never falls
    int disCount = 0;      // is shown, and may begin anew

    bool isComplete() const;  // every tier is claimed
    bool redPointIsOn() const override;
    int stationCode() const { return _currReward ? 0 : 1; }

    bool TryAddCount(int n) override;
    bool TryQuantityReset(int n);  // what is shown goes on from there

    // "Title", "Des", "GetDes", of the present tier; and its icon.
    std::string GetText(const std::string& type) override;
    void GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) override;
    bool isHidden() const;  // nobody is told yet what it asks for

private:
    friend class AchievementReward;
    void currReward(const Ref<AchievementReward>& tier);
    void OnRewardChanged(AchievementReward& tier, TaskStation station);
    bool Counted();
    void NextReward();
    void SaveToLocal();

    Ref<AchievementReward> _currReward;
    Project::Data::AchievementSaveData saved;
};

class AchievementManager : public Singleton<AchievementManager> {
public:
    const char* ClassName() const override { return "AchievementManager"; }

    std::vector<Pin<AchievementBase>> Achievements;
    Event<const Ref<AchievementBase>&, const Ref<AchievementReward>&>
        onChangeReward;  // another tier is the present one

    static void Init(const Pin<AsyncLoadProcess>& process);  // start-up step
    Ref<AchievementReward> FindReward(int id) const;
    Ref<AchievementBase> Find(const std::string& field) const;
    std::vector<Ref<IRedPoint>> Dots() const;  // one lights while a reward waits
    void GMUnlockAchievement();                // for developers: every present tier can be claimed
};
