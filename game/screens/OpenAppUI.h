#pragma once

#include "engine/animation/Director.h"
#include "engine/time/Method.h"
#include "engine/ui/Canvas.h"
#include "framework/core/waits/Async.h"
#include "framework/ui/UIBtnBase.h"
#include "game/flow/BattleTypes.h"

// The first screen: the logo, a warning, a tip and the advice to wear headphones, one after another. Then it
// runs the action that it was opened with.
class OpenAppUI : public UIViewBase {
    LAMPLIT_OBJECT(OpenAppUI, (UIViewBase), timeline, logo, logoChina, chinaObj, tipBtn, closeTipBtn,
                   tipWindow, jingGao, tipsCanvas, headset, LogoEnd, TimelineComplete, GoOn)

public:
    Ref<Director> timeline;  // of the logo; its markers call the operations below
    Ref<SceneObject> logo, logoChina;
    std::vector<Ref<SceneObject>> chinaObj;  // only in Chinese shops
    Ref<UIBtnBase> tipBtn, closeTipBtn;
    Ref<SceneObject> tipWindow;
    Ref<CanvasGroup> jingGao, tipsCanvas, headset;  // the pages

    void LogoEnd();           // the pages follow
    void TimelineComplete();  // nothing follows
    void GoOn();              // a press anywhere: what is shown has been seen
    void OnTipBtn();
    void OnCloseTip();

    void OnChildStart() override;
    void OnOpenComplete() override;
    void OnCloseStart() override;
    void Refresh(const Args& args) override;

private:
    Method Pages();
    AsyncTask PageTime();
    void Resume();

    Callback<> callBack;
    bool showsPages = false, pauses = false, isSeen = false;
};
