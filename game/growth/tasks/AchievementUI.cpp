/*
 * Draws the achievements and lets the player claim them. RefreshAchievement picks those with a
 * present tier, sorts them and has SetItem draw each one. A press on an item claims its tier,
 * which makes the achievement step on and the manager raise onChangeReward; the list listens to
 * that and draws itself again, so an item does not update itself after a claim.
 */
#include "game/growth/tasks/AchievementUI.h"

#include "framework/ui/Language.h"
#include "framework/ui/Pictures.h"
#include "game/flow/Palette.h"
#include "game/progression/RewardUI.h"

void AchievementItem::SetItem(const Ref<AchievementBase>& value) {
    achievement = value;
    auto& tier = *achievement->currReward();
    // An achievement that is over keeps its last tier as the present one, so there is still a tier
    // to draw.
    bool isHidden = achievement->isHidden(), isOver = achievement->isComplete(),
         isWaiting = tier.station() == TaskStation::CompleteUnReward;
    achievement->GetIcon("Normal", Pictures::Reveal(achIcon));
    achievement->GetIcon("Normal.lit", Pictures::Reveal(lit));
    achTitle->text = isHidden ? Language::GetContent("656") : achievement->GetText("Title");
    achDes->text = isHidden ? Language::GetContent("657") : achievement->GetText("Des");

    using namespace Palette;
    achTitle->color = isWaiting ? ink : isOver ? quiet : title;
    achDes->color = isWaiting ? Color::Hex(0x3B3B3B) : Color::Hex(0xB0B0B0);
    achIcon->color = isWaiting ? ink : isOver ? quiet : text;
    lit->color = isWaiting ? vermilion : isOver ? quiet : gold;

    ChengJiu_Zhong->SetActive(tier.station() == TaskStation::UnComplete);
    ChengJiu_Liang->SetActive(isWaiting);
    complete->SetActive(isOver);
    // Full at most, and empty for a target of 0, which would otherwise be a division by zero. A
    // shown count of 5 towards 20 fills 0.25.
    progress->fillAmount =
        tier.dbData.targetCount > 0
            ? std::clamp(float(achievement->disCount) / float(tier.dbData.targetCount), 0.0f, 1.0f)
            : 0;
    reward->sceneObject().SetActive(!isOver && !tier.reward.empty());
    if (!isOver && !tier.reward.empty()) {
        auto& first = *tier.reward[0];
        // Only the first reward is drawn, the rest are a number: three rewards, the first of 100,
        // read "×100 +2".
        size_t more = tier.reward.size() - 1;
        reward->Show(first,
                     "×" + Value(first.finalCount).ToString() + (more ? " +" + std::to_string(more) : ""));
        reward->count->color = reward->icon->color = isWaiting ? ink : text;
        reward->lit->color = lit->color;
        RectTransform::Get(reward->transform()).anchoredPosition({-24, isWaiting ? 32.0f : 0.0f});
    }
    button->interactable = isWaiting;
}

void AchievementItem::DefaultListener() {
    // Keeps its own handle to the tier, because claiming replaces the achievement's present tier
    // while this function still runs.
    Ref<AchievementReward> tier = achievement ? achievement->currReward() : Ref<AchievementReward>();
    if (!tier || tier->station() != TaskStation::CompleteUnReward) return;
    RewardUI::OpenRewardUI(tier);
    tier->GetReward(1, RewardFlag::None);
}

void AchievementList::OnCreated() {
    AchievementManager::Instance().onChangeReward.Add({this, &AchievementList::OnChangeAchievement});
}

void AchievementList::OnEnabled() {
    group->alpha = 0;
    group->FadeTo(1, 0.2f).Unscaled();
    RefreshAchievement();
}

void AchievementList::OnChangeAchievement(const Ref<AchievementBase>&, const Ref<AchievementReward>&) {
    // A list that is not on screen can skip this, as OnEnabled refreshes it when it is shown
    // again.
    if (sceneObject().activeInHierarchy()) RefreshAchievement();
}

static std::pair<int, int> Place(const Ref<AchievementBase>& one) {
    // Indexed by the value of the station, so it must be kept in step with the enum. Value 1 sorts
    // first, then 0, then 2; within a station the lower tier ID comes first.
    static constexpr int places[] = {1, 0, 2};  // of each TaskStation
    auto& tier = *one->currReward();
    return {places[size_t(tier.station())], tier.dbData.ID};
}

void AchievementList::RefreshAchievement() {
    std::vector<Ref<AchievementBase>> shown;
    // Those without a present tier must stay out, since both sorting and drawing dereference it.
    for (auto& one : AchievementManager::Instance().Achievements)
        if (one->stationCode() == 0) shown.push_back(one);
    std::sort(shown.begin(), shown.end(), [](auto& a, auto& b) { return Place(a) < Place(b); });
    achievementItems.Fill(achievementContent->content, shown,
                          [](AchievementItem& item, auto& achievement) { item.SetItem(achievement); });
}
