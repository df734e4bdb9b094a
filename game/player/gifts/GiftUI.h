#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/video/VideoPlayer.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIList.h"
#include "framework/ui/UIToggle.h"
#include "game/player/gifts/GiftCtrl.h"
#include "game/progression/MoneyInfo.h"
#include "game/progression/RewardBag.h"

// One talent of the tree: dark while nobody can learn it, lit once it is learned.
class GiteUIItem : public Component {
    LAMPLIT_OBJECT(GiteUIItem, (Component), toggle, icon, lit, title, lockIcon, lineObj, studyEffect,
                   unlockEffect, studyEffectTime, unlockEffectTime)

public:
    static constexpr bool bindsByName = true;

    Ref<UIToggle> toggle;
    Ref<Image> icon, lit;  // its strokes and their lit piece
    Ref<Text> title;
    Ref<SceneObject> lockIcon, lineObj;
    Ref<CanvasGroup> studyEffect, unlockEffect;
    float studyEffectTime = 1.3f, unlockEffectTime = 1;  // seconds
    Ref<GameGift::Gift> gift;

    void Init(const Ref<GameGift::Gift>& talent, bool isFirst);
    void Grow(bool isChosen);
    void Refesh();
    void Unlock();
    void OnStudy();

    void OnDisabled() override;

private:
    Method OpenLock();

    bool waitUnlock = false;  // it still looks locked
};

// Shows what a talent does: a film, or a picture for those that have none.
class GiftVideoComponent : public Component {
    LAMPLIT_OBJECT(GiftVideoComponent, (Component), videoPlayer, giftPreview, giftImage, giftLit)

public:
    static constexpr bool bindsByName = true;

    Ref<VideoPlayer> videoPlayer;
    Ref<RawImage> giftPreview;  // the film
    Ref<Image> giftImage, giftLit;

    void Init();
    void OnDisabled() override;
    void Play(const GameGift::Gift& talent);

private:
    void OnPrepared();

    int mCurrentPlayData = 0;  // its row
};

// The talents: four branches, each a column that is learned from above. It says what each one changes, before
// and after, and what it costs.
class GiftUI : public UIViewBase {
    LAMPLIT_OBJECT(GiftUI, (UIViewBase), branches, columns, giftName, giftDes, giftFigures, giftCost,
                   costIcon, learned, studyBtn, RestBtn, RestInterfaceObj, RestInterfaceCountText,
                   RestInterfaceCloseBtn, RestInterfaceAdsBtn, giftPreview, raderMap)

public:
    std::vector<Ref<UIToggle>> branches;
    std::vector<Ref<RectTransform>> columns;
    Ref<Text> giftName, giftDes, giftFigures, giftCost, learned;
    Ref<SceneObject> costIcon;
    Ref<UIBtnBase> studyBtn, RestBtn;
    Ref<SceneObject> RestInterfaceObj;
    Ref<Text> RestInterfaceCountText;
    Ref<UIBtnBase> RestInterfaceCloseBtn, RestInterfaceAdsBtn;
    Ref<GiftVideoComponent> giftPreview;
    Ref<RadarImage> raderMap;

    void OnChildStart() override;
    void Refresh(const Args& args) override;
    void OnExit(const Args& args) override;

private:
    struct GiftUIConfig {  // a branch
        UIList<GiteUIItem> list{"GiftUI/GiteUIItem"};
        const std::vector<Ref<GiteUIItem>>& items() const { return list.items(); }
    };
    void Fill();
    void GoOn();
    void SelectGiftBranch(bool on, int index);
    void SelectGiftItem(const Ref<GiteUIItem>& item);
    void ShowDecision();
    std::string Figures(const GameGift::Gift& talent) const;
    void ShowLearned();
    void OnStudy();
    Method AwaitLock();
    void SetRestInterface(bool show);
    void OpenRest() { SetRestInterface(true); }
    void CloseRest() { SetRestInterface(false); }
    void RestBtnOnClick();
    void OnMoney(MoneyType, int) { ShowDecision(), ShowDots(); }
    void ShowDots();

    std::vector<GiftUIConfig> giftUIConfigs;
    Ref<GiftCtrl> talents;  // of the level that they were filled for
    int selectBranch = 0;
    Ref<GiteUIItem> selectGiftItem;
};
