/*
 * Declares the achievement screen in three layers: the view, the list in it and the items of the
 * list. Opening or refreshing the view passes straight to the list, which hands each item its
 * achievement. An item keeps that achievement so that a later press knows what to claim.
 */
#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollRect.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIList.h"
#include "game/growth/tasks/Achievements.h"
#include "game/player/CoveringView.h"
#include "game/progression/RewardLine.h"

// One achievement: its present tier. Lit paper waits to be claimed.
class AchievementItem : public Component {
    LAMPLIT_OBJECT(AchievementItem, (Component), achIcon, lit, achTitle, achDes, progress, reward, complete,
                   ChengJiu_Zhong, ChengJiu_Liang, button, DefaultListener)

public:
    static constexpr bool bindsByName = true;
    Ref<Image> achIcon, lit, progress;
    Ref<Text> achTitle, achDes;
    Ref<RewardLine> reward;
    Ref<SceneObject> complete;                        // every tier is claimed
    Ref<SceneObject> ChengJiu_Zhong, ChengJiu_Liang;  // on its way; to be claimed
    Ref<UIBtnBase> button;
    // Empty until SetItem has run, which DefaultListener allows for. The tier is not stored, as it
    // changes with each claim.
    Ref<AchievementBase> achievement;

    void SetItem(const Ref<AchievementBase>& value);
    void DefaultListener();  // claims
};

// All achievements, those to be claimed first.
class AchievementList : public Component {
    LAMPLIT_OBJECT(AchievementList, (Component), achievementContent, group)

public:
    static constexpr bool bindsByName = true;
    Ref<ScrollRect> achievementContent;
    Ref<CanvasGroup> group;

    // Rebuilds the order as well as the contents, since a claim can move an achievement to another
    // place.
    void RefreshAchievement();
    void OnCreated() override;
    void OnEnabled() override;

private:
    void OnChangeAchievement(const Ref<AchievementBase>&, const Ref<AchievementReward>&);
    UIList<AchievementItem> achievementItems{"AchievementUI/AchieveItem"};
};

// Holds no state of its own beyond the list, and ignores the arguments it is opened with.
class AchievementUI : public CoveringView {
    LAMPLIT_OBJECT(AchievementUI, (CoveringView), list)

public:
    Ref<AchievementList> list;
    void Refresh(const Args&) override { list->RefreshAchievement(); }
};
