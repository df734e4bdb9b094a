#pragma once

#include <map>

#include "framework/core/run/Singleton.h"
#include "framework/core/waits/AsyncLoadProcess.h"
#include "game/data/MissionTables.h"
#include "game/data/SaveTables.h"
#include "game/growth/tasks/Goal.h"
#include "game/progression/RewardBag.h"

// How much a task asks for today, and what it gives.
struct DailyTaskReward {
    int difficulte = 0, completeCount = 0;
    Pin<RewardContent> rewardContent;
    std::string rewardId, getDes;
};

// One of today's tasks. What counts stands in DailyTasks.cpp under the `field` of its row.
class DailyTaskBase : public Goal {
public:
    using Rule = std::function<void(Goal&)>;
    static const std::map<std::string, Rule> family;

    const char* ClassName() const override { return "DailyTaskBase"; }

    using DailyTaskData = Project::Data::DailyTaskData;
    DailyTaskBase(DailyTaskData row, int index);  // chance says how hard it is
    DailyTaskBase(DailyTaskData row, const Project::Data::DailyTaskSaveData& save);

    const DailyTaskData dbData;
    DailyTaskReward taskReward;
    TaskStation station = TaskStation::UnComplete;
    int currentCount = 0, index = 0;  // its place on the screen

    bool isComplete() const { return currentCount >= taskReward.completeCount; }
    bool redPointIsOn() const override { return station == TaskStation::CompleteUnReward; }
    bool TryAddCount(int n) override;

    bool GetReward();                                     // false unless it waits to be claimed
    void GetDoubleReward(std::function<void()> claimed);  // after an advertisement

    std::string GetText(const std::string& type) override;  // "Title", "Des", "GetDes"
    void GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) override;

private:
    void Switch(TaskStation value);
    void Take(float amount);
};

class DailyTaskManager : public Singleton<DailyTaskManager> {
public:
    const char* ClassName() const override { return "DailyTaskManager"; }

    std::vector<Pin<DailyTaskBase>> DailyTasks;
    Event<> OnRefreshDailyTaskEvent;  // there are others
    Event<const Ref<DailyTaskBase>&, TaskStation> OnDailyTaskStationEvent;

    static void Init(const Pin<AsyncLoadProcess>& process);  // start-up step
    void RefreshNewTask();                                   // those of a new day
    void BuyNewTask();                                       // others for today, after an advertisement
    void Replace(const std::vector<Project::Data::DailyTaskData>& rows);
    void Save();
    std::vector<Ref<IRedPoint>> Dots() const;  // one lights while a reward waits

private:
    void Restore();
    void OnNewDay();
};
