#pragma once

#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "game/flow/Mission.h"

// One level in the list of the main menu.
class LevelItem : public Component {
    LAMPLIT_OBJECT(LevelItem, (Component), btn, startBtn, rankBtn, unlockBtn, lockTipBtn, missionID,
                   selectObj, title, des, time, lockIcons, levelIcon)

public:
    static constexpr bool bindsByName = true;
    Ref<UIBtnBase> btn;         // chooses it
    Ref<UIBtnBase> startBtn;    // enters it
    Ref<UIBtnBase> rankBtn;     // of no use yet
    Ref<UIBtnBase> unlockBtn;   // takes the player through its offer
    Ref<UIBtnBase> lockTipBtn;  // says why it is locked
    int missionID = 0;
    Ref<Mission> mission;
    Ref<SceneObject> selectObj;  // shown while it is chosen
    Ref<Text> title, des, time;
    std::vector<Ref<SceneObject>> lockIcons;
    Ref<Image> levelIcon;

    void Show();  // as far as the player is with it
    void Open();  // it can be entered
};

// The levels. Entering one here begins it anew and gives up the journey under way.
class MainUILevel : public Component {
    LAMPLIT_OBJECT(MainUILevel, (Component), levelItems)

public:
    static constexpr bool bindsByName = true;
    std::vector<Ref<LevelItem>> levelItems;
    int index = 0;  // the chosen one

    void SeleceLevel(int i);
    void EnterLevel(int i);  // the chosen one
    void OnLockTipBtn(int i);
    void UnlockLevel(int i);

    // Asks first when there is a journey to lose.
    static void BeginAnew(const std::function<void()>& enter);
    static void Enter(const Ref<Mission>& mission);

    void OnCreated() override;
    void OnEnabled() override;
};
