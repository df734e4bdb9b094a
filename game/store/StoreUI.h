#pragma once

#include "engine/time/Method.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollRect.h"
#include "framework/ui/ToggleTree.h"
#include "framework/ui/UIList.h"
#include "game/store/ShopItem.h"

// Tabs over a row of what can be had.
class StoreScreen : public UIViewBase {
    LAMPLIT_OBJECT(StoreScreen, (UIViewBase), toggleTree, scrollRect)

public:
    Ref<ToggleTree> toggleTree;
    Ref<ScrollRect> scrollRect;
    int currindex = 0;  // the tab that is shown
    void OnChildStart() override;
    void OnCloseStart() override { isOpenStoreUI = true; }

protected:
    virtual void ShowTab(int index) = 0;
    void Fill(int index);
    void Choose(const Args& args);  // {the tab to begin with}
    bool isOpenStoreUI = true;      // it was just opened, not uncovered by a reward
    UIList<ShopItem> lastItem{"StoreUI/ShopItem"};

private:
    void OnTab(ToggleTreeStation from, ToggleTreeStation to, int index);
};

// Where things can be paid for as well. The fifth tab is the premium pack, until it is bought.
class StoreUI : public StoreScreen {
    LAMPLIT_OBJECT(StoreUI, (StoreScreen), gaojiBan, gaojiButton, rewardDes, gaojiTitle, gaojibanPrice)

public:
    Ref<SceneObject> gaojiBan;
    Ref<UIBtnBase> gaojiButton;
    std::vector<Ref<RewardLine>> rewardDes;
    Ref<Text> gaojiTitle, gaojibanPrice;

    void OnChildStart() override;
    void Refresh(const Args& args) override;

protected:
    void ShowTab(int index) override;

private:
    void ShowPremium();
    void BuyPremium();
    Pin<RewardBag> premium;
};

// Where everything is watched for.
class StoreUIChinese : public StoreScreen {
    LAMPLIT_OBJECT(StoreUIChinese, (StoreScreen), alaphCanvas)

public:
    Ref<CanvasGroup> alaphCanvas;

    void OnOpenStart() override;
    void OnCloseStart() override;
    void Refresh(const Args& args) override;

protected:
    void ShowTab(int index) override;

private:
    Method FadeIn();
    Ref<Tween> fade;
    bool isDoAlaph = true;
};
