#pragma once

#include "engine/ui/Text.h"
#include "framework/ui/CommonPopup.h"
#include "game/props/games/TinyGameUI.h"
#include "game/props/things/SimpleProps.h"

// A table with three cups: one plays for what lies under one of them, until it is won.
class BeiziProp : public OnlyInteractiveOpenUI {
    LAMPLIT_OBJECT(BeiziProp, (OnlyInteractiveOpenUI), settingId, beiziGuang, beiziGuang_lan)

public:
    int settingId = 0;                // of TinyGame/Cup/, and of what is saved
    Ref<SceneObject> beiziGuang;      // it is locked
    Ref<SceneObject> beiziGuang_lan;  // it can be played

    bool canInteractive() const override {
        return ContainStation(PropsStation::Off) && OnlyInteractiveOpenUI::canInteractive();
    }
    bool showBiling() const override { return canInteractive(); }
    std::string deed() const override { return TextOf("3160"); }
    void OnInitLogical(const LevelAction& action) override;
    void RefreshGuang(bool needAd, bool forceUnactive);
    void MatchSuccess() override;

    // "True|2": locked, after two losses.
    struct Record {
        bool needAd = false;
        int failedTimes = 0;
    };
    Record ReadRecord() const;
    void WriteRecord(const Record& record) const;
};

// How a game goes: TinyGame/Cup/ID.asset.
class CupSO : public Asset {
    LAMPLIT_OBJECT(CupSO, (Asset), changeTimes, changeSpeed, changeSpeedEnd, rewardId, rewardNum)

public:
    int changeTimes = 6;
    float changeSpeed = 0.5f, changeSpeedEnd = 0.3f;  // seconds of the first swap, and of the last ones
    int rewardId = 0, rewardNum = 1;
};

class CupUI;

// One of the cups. Its place is its number among the three.
class CupItem : public Component {
    LAMPLIT_OBJECT(CupItem, (Component), cup, ball, light, button)

public:
    static constexpr bool bindsByName = true;
    static constexpr float liftedHeight = 184;

    Ref<RectTransform> cup;
    Ref<SceneObject> ball;
    Ref<CanvasGroup> light;  // of the ball: it is seen as far as the cup is lifted
    Ref<UIBtnBase> button;
    Ref<CupUI> cupUI;

    void ResetCup(Vector2 position);
    void Ready(bool canBePicked);
    void ShowBall(bool show) { ball->SetActive(show); }
    void Lift(float height);
    void OnClick();
    Method PreShowBall(std::function<void()> callback);
    // In an arc: those who go to a higher place pass before the others, nearer and larger.
    void PlayAnim(Vector2 start, Vector2 target, int dir, float time);
    static Vector2 Parabola(Vector2 start, Vector2 end, float height, float t);

private:
    void ShowLight();
};

class CupUI : public TinyGameUI {
    LAMPLIT_OBJECT(CupUI, (TinyGameUI), itemName, itemNumText, itemIcon, itemLit, posList, cupItemList)

public:
    Ref<Text> itemName, itemNumText;
    Ref<Image> itemIcon, itemLit;  // of the prize: its strokes and its lit piece
    std::vector<Ref<RectTransform>> posList;
    std::vector<Ref<CupItem>> cupItemList;

    void OnChildStart() override;
    void Refresh(const Args& args) override;
    void OnCloseStart() override;
    void OnClickCupItem(const Ref<CupItem>& item);
    const Ref<CupItem>& bingoCup() const { return _curBingoCup; }

protected:
    Retry retry() const override { return {30801, CommonPopup::notice, "2610"}; }
    void Begin() override { InitCup(); }
    void Keep() override;
    void OnClickStart() override;
    void OnHit() override;
    void TakePrize() override;
    void LeaveWithPrize() override;

private:
    void InitCup();
    Method CupProcess();
    Method Step(std::function<void()> callback, float lerpT);
    Method Hit();
    Method Miss();
    Ref<CupItem> CupAt(int place) const;

    Pin<CupSO> cupArg;
    Ref<BeiziProp> _prop;
    Ref<CupItem> _curBingoCup;
    int failedTimes = 0;
    Ref<PropEntity> prize;     // souls, for who has the thing already
    float count = 0, won = 0;  // how many of them, and with what doubles them
    bool isMoving = false;
};
