#pragma once

#include "framework/ui/ToggleTree.h"
#include "game/growth/tasks/AchievementUI.h"
#include "game/growth/tasks/DailyTasks.h"

// One of today's tasks.
class DailyTaskItem : public Component {
    LAMPLIT_OBJECT(DailyTaskItem, (Component), taskIcon, lit, taskName, taskDes, taskProcess, slider, reward,
                   kelingqu, rewarded, GetBtn, DefaultListener)

public:
    static constexpr bool bindsByName = true;
    Ref<Image> taskIcon, lit, slider;
    Ref<Text> taskName, taskDes, taskProcess;
    Ref<RewardLine> reward;
    Ref<SceneObject> kelingqu, rewarded;  // it waits to be claimed; it has been
    Ref<UIBtnBase> GetBtn;
    Ref<DailyTaskBase> task;

    void SetItem(const Ref<DailyTaskBase>& value);
    void StationChanged();
    void DefaultListener();  // claims: plainly, or twice as much after an advertisement
};

// Today's tasks, and on a tab beside them the achievements. The argument is the tab: "DailyTask" or
// "Achievement".
class DailyTaskUI : public UIViewBase {
    LAMPLIT_OBJECT(DailyTaskUI, (UIViewBase), panle, taskDot, achievementDot, daily, dailyTaskContent,
                   refreshDailyTask, remainTime, list)

public:
    Ref<ToggleTree> panle;
    Ref<RedPoint> taskDot, achievementDot;
    Ref<SceneObject> daily;
    Ref<Transform> dailyTaskContent;
    Ref<UIBtnBase> refreshDailyTask;
    Ref<Text> remainTime;  // until there are new ones
    Ref<AchievementList> list;

    void OnChildStart() override;
    void Refresh(const Args& args) override;
    void OnFrame() override;

private:
    void OnTab(ToggleTreeStation from, ToggleTreeStation to, int index);
    void RefreshDailyTask();
    void OnDailyTaskStation(const Ref<DailyTaskBase>& task, TaskStation station);
    UIList<DailyTaskItem> taskItem{"DailyTaskUI/DailyTaskItem"};
};
