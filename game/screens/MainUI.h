#pragma once

#include "engine/time/Method.h"
#include "framework/core/events/RedPoint.h"
#include "framework/ui/FontSetting.h"
#include "game/screens/FirstGameTimeline.h"
#include "game/screens/MainUILevel.h"
#include "game/screens/MenuSlip.h"

// The front page: from here one continues, begins, and reaches all that stands around the levels. It is built
// anew after each of them.
class MainUI : public UIViewBase {
    LAMPLIT_OBJECT(MainUI, (UIViewBase), continueBtn, newgameBtn, setBtn, languageBtn, collectionBtn,
                   collectiontip, levelPanel, levelBackBtn, storebtn, dailyTaskBtn, tasktip, achieveBtn,
                   achievetip, rankBtn, ageTipBtn, clearData, otherBtn, lockIcon, otherLable, otherTip, act)

public:
    Ref<MenuSlip> continueBtn;
    Ref<MenuSlip> newgameBtn;  // the levels, once the story has begun
    Ref<UIBtnBase> setBtn, collectionBtn;
    Ref<UIBtnBase> languageBtn;  // named in the other one, for who cannot read this one
    Ref<RedPoint> collectiontip;
    Ref<SceneObject> levelPanel;  // with a MainUILevel
    Ref<UIBtnBase> levelBackBtn, storebtn, dailyTaskBtn;
    Ref<RedPoint> tasktip;
    Ref<UIBtnBase> achieveBtn;
    Ref<RedPoint> achievetip;
    std::vector<Ref<UIBtnBase>> rankBtn;
    Ref<UIBtnBase> ageTipBtn, clearData;  // Chinese shops
    Ref<UIBtnBase> otherBtn;              // the gallery
    Ref<SceneObject> lockIcon;
    Ref<Text> otherLable;
    Ref<SceneObject> otherTip;
    Ref<Label> act;  // on the slip: what is continued

    void OnContinue();
    void ClickNewGame();
    void ShowLevels() { levelPanel->SetActive(true); }
    void BackBtn() { levelPanel->SetActive(false); }
    void OnRankButton(int index);
    void OnClearData();

    void OnChildStart() override;
    void OnEnabled() override;
    void Refresh(const Args& args) override;
    void OnExit(const Args& args) override;

private:
    bool hasBegun() const;  // the story: its first pictures have been seen
    Ref<Mission> Saved() const;
    void Opens(const Ref<UIBtnBase>& button, const std::string& screen, UITweenType tween);
    void TellNewRoad();
    void HangSlips();
    Method PlayNewGameAnim();
    void StartGame(const Ref<FirstGameTimeline>& timeline);
    static void ClearAll();
};
