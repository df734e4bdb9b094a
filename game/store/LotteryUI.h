#pragma once

#include "engine/time/Method.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/PartTween.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIList.h"
#include "game/player/CoveringView.h"
#include "game/store/LotteryCtrl.h"

// One sword on its card. The card lies on its face, then turns over in the light of its quality.
class LotteryWeaponItem : public Component {
    LAMPLIT_OBJECT(LotteryWeaponItem, (Component), weaponName, qualityText, merit, conversion, icon, lit,
                   back, face, owned, light, flip, TurnBgTimes, DataShowTimes, qualityColor, TurnOver)

public:
    static constexpr bool bindsByName = true;
    Ref<Text> weaponName, qualityText, conversion;
    Ref<Text> merit;  // what it does better than the sword in the hand
    Ref<Image> icon, lit;
    Ref<SceneObject> back, face, owned;
    Ref<Image> light;
    Ref<PartTween> flip;  // ends with TurnOver

    // By quality.
    std::vector<float> TurnBgTimes{0.3f, 0.45f, 0.9f};     // until the next card comes
    std::vector<float> DataShowTimes{0.15f, 0.25f, 0.6f};  // until this one turns
    std::vector<Color> qualityColor;

    void Refresh(const LuckyDrawDataStruct& data);
    void Show(bool isShow);
    float GetQualityTurnTime() const { return TurnBgTimes[value_Quality]; }
    void TurnOver();
    void TurnNow();  // also one that hasn't come yet

private:
    Method Turn();
    size_t value_Quality = 0;  // less one
};

// The cards of one draw, one after another.
class LotteryShowResultContent : public Component {
    LAMPLIT_OBJECT(LotteryShowResultContent, (Component), ltteryWeaponItem, row)

public:
    static constexpr bool bindsByName = true;
    std::vector<Ref<LotteryWeaponItem>> ltteryWeaponItem;
    Ref<LayoutGroup> row;  // a single card lies in the middle

    void Refresh(const LotteryCtrl::Results& results);
    bool GetIsPlayOver() const { return isPlayOver; }
    void TurnAll();  // for who doesn't want to wait
    void OnDisabled() override { RevertDefaultShow(); }

private:
    Method Reveal();
    void RevertDefaultShow();
    int count = 0;
    bool isPlayOver = false;
};

// A sword of the pool, with its chance.
class LotteryIntroduceItem : public Component {
    LAMPLIT_OBJECT(LotteryIntroduceItem, (Component), weaponName, range, isGet, grade)

public:
    static constexpr bool bindsByName = true;
    Ref<Text> weaponName, range;
    Ref<SceneObject> isGet;
    Ref<Image> grade;
    void Show(const LuckyDrawDataStruct& data);
};

class LotteryIntroducePopup : public Component {
    LAMPLIT_OBJECT(LotteryIntroducePopup, (Component), pool, Btn_CloseOne, Show, Hide)

public:
    static constexpr bool bindsByName = true;
    Ref<Transform> pool;
    Ref<UIBtnBase> Btn_CloseOne;
    void Show() { sceneObject().SetActive(true); }
    void Hide() { sceneObject().SetActive(false); }
    void OnEnabled() override;

private:
    UIList<LotteryIntroduceItem> entries{"LotteryUI/LotteryIntroduceItem"};
};

class LotteryUI : public PausingView {
    LAMPLIT_OBJECT(LotteryUI, (PausingView), rules, qualityColor, Btn_DrawOneTimes, Btn_DrawTenTimes,
                   Btn_Back, Btn_Take, Btn_IntroducePopup, drawPage, ShowResultContent,
                   Obj_LotteryIntroducePopup, Effect_Lottery, Effect_Baoz, Img_bao, promise)

public:
    LotteryRules rules;
    std::vector<Color> qualityColor;
    Ref<UIBtnBase> Btn_DrawOneTimes, Btn_DrawTenTimes, Btn_Back, Btn_IntroducePopup;
    Ref<UIBtnBase> Btn_Take;    // below the cards: the same step back as the way back
    Ref<SceneObject> drawPage;  // what is in use between two draws
    Ref<LotteryShowResultContent> ShowResultContent;
    Ref<LotteryIntroducePopup> Obj_LotteryIntroducePopup;
    Ref<SceneObject> Effect_Lottery, Effect_Baoz;  // the grave stirs, then bursts open
    std::vector<Ref<Image>> Img_bao;               // in the colour of the best sword
    Ref<Text> promise;

    void OnChildStart() override;
    void OnOpenStart() override;
    void OnCloseStart() override;
    void OnExit(const Args& args) override;
    void TeachingCloseUI();  // by the lesson, at its end

private:
    void DrawTimes(int times);
    Method Play();
    void ShowResults();
    void ShowDrawPage();
    LotteryCtrl::Results results;
    bool isShowResult = false;
};
