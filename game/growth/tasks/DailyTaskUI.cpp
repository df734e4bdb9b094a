#include "game/growth/tasks/DailyTaskUI.h"

#include "framework/core/loading/SpriteLoader.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/Pictures.h"
#include "game/progression/RewardUI.h"

void DailyTaskItem::SetItem(const Ref<DailyTaskBase>& value) {
    task = value;
    for (auto& [kind, image] : {std::pair{"Normal", taskIcon}, {"Normal.lit", lit}})
        task->GetIcon(kind, Pictures::Into(image));
    taskName->text = task->GetText("Title");
    taskDes->text = task->GetText("Des");
    auto& content = *task->taskReward.rewardContent;
    reward->Show(content, "×" + Value(content.finalCount).ToString());
    StationChanged();
}

void DailyTaskItem::StationChanged() {
    bool isWaiting = task->station == TaskStation::CompleteUnReward,
         isOver = task->station == TaskStation::Rewarded;
    int target = task->taskReward.completeCount;
    slider->fillAmount = target > 0 ? float(task->currentCount) / float(target) : 0;
    slider->transform().parent()->sceneObject().SetActive(!isWaiting && !isOver);
    taskProcess->text = isOver ? "" : std::to_string(task->currentCount) + "/" + std::to_string(target);
    kelingqu->SetActive(isWaiting);
    GetBtn->sceneObject().SetActive(isWaiting);
    rewarded->SetActive(isOver);
    sceneObject().GetComponent<CanvasGroup>()->alpha = isOver ? 0.6f : 1;
}

void DailyTaskItem::DefaultListener() {
    if (!task || !task->redPointIsOn()) return;
    auto show = [reward = task->taskReward.rewardContent] {
        RewardUI::OpenRewardUI(Ref<RewardContent>(reward));
    };
    auto claim = [task = task, show] {
        if (task && task->GetReward()) show();
    };
    auto claimDouble = [task = task, show] {
        if (task) task->GetDoubleReward(show);
    };
    SpriteLoader::LoadIcon("GameUI_guanggao", [=](const Pin<Sprite>& watch) {
        CommonPopup::Ask("1303", {{claim, "1326"}, {claimDouble, "1327", watch}});
    });
}

void DailyTaskUI::OnChildStart() {
    for (int i = 0; i < int(panle->children().size()); i++)
        panle->children()[size_t(i)]->AddListener({this, &DailyTaskUI::OnTab}, i);
    refreshDailyTask->AddListener([] { DailyTaskManager::Instance().BuyNewTask(); });
    auto& tasks = DailyTaskManager::Instance();
    tasks.OnRefreshDailyTaskEvent.Add({this, &DailyTaskUI::RefreshDailyTask});
    tasks.OnDailyTaskStationEvent.Add({this, &DailyTaskUI::OnDailyTaskStation});
}

void DailyTaskUI::Refresh(const Args& args) {
    auto tab = args.empty() || model.direction == UIOpenDirection::Backward ? "" : args[0].ToString();
    if (tab == "DailyTask" || tab == "Achievement") panle->NotifyToggleOn(tab == "Achievement");
    achievementDot->SetTarget(AchievementManager::Instance().Dots());
    RefreshDailyTask();
}

void DailyTaskUI::OnTab(ToggleTreeStation, ToggleTreeStation to, int index) {
    if (to != ToggleTreeStation::On) return;
    daily->SetActive(index == 0);
    list->sceneObject().SetActive(index == 1);
}

void DailyTaskUI::RefreshDailyTask() {
    auto tasks = DailyTaskManager::Instance().DailyTasks;
    std::stable_sort(tasks.begin(), tasks.end(), [](auto& a, auto& b) { return a->index < b->index; });
    taskItem.Fill(dailyTaskContent, tasks, [](DailyTaskItem& item, auto& task) { item.SetItem(task); });
    taskDot->SetTarget(DailyTaskManager::Instance().Dots());
}

void DailyTaskUI::OnDailyTaskStation(const Ref<DailyTaskBase>& task, TaskStation) {
    for (auto& item : taskItem.items())
        if (item->task == task) item->StationChanged();
}

void DailyTaskUI::OnFrame() {
    UIViewBase::OnFrame();
    int left = int(std::chrono::duration_cast<std::chrono::seconds>(TimeHelper::remainTomorrow()).count());
    remainTime->text = ExtendUtil::ToTimeShow(left, Language::GetContent(left < 3600 ? "3454" : "3450"));
}
