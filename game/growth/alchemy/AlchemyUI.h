#pragma once

#include "engine/time/Method.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/PartTween.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIList.h"
#include "framework/ui/UIScrollBase.h"
#include "game/growth/alchemy/AlchemyCtrl.h"
#include "game/progression/RewardBag.h"
#include "game/props/finds/ItemProps.h"

// A known recipe: lit while everything for it is there.
class FormulaItem : public Component {
    LAMPLIT_OBJECT(FormulaItem, (Component), NameText, count, icon, lit)

public:
    static constexpr bool bindsByName = true;
    Ref<Text> NameText, count;
    Ref<Image> icon, lit;
    void SetItem(AlchemyEntity& pill);
};

// An ingredient: how much of it there is and is needed. It flies into the furnace.
class AlchemyMakings : public Component {
    LAMPLIT_OBJECT(AlchemyMakings, (Component), nameText, Count, Icon, lit, effect, effectIcon)

public:
    static constexpr bool bindsByName = true;
    Ref<Text> nameText, Count;
    Ref<Image> Icon, lit, effectIcon;
    Ref<SceneObject> effect;
    void SetItem(const AlchemyEntity::Material& material);
};

// The furnace. What it makes burns for a moment; sometimes an advertisement doubles it. Whatever ends the
// screen meanwhile, the ingredients become one pill or stay.
class AlchemyUI : public UIViewBase {
    LAMPLIT_OBJECT(AlchemyUI, (UIViewBase), formulas, alchemyMakings, preview, pad, nameText, effectText,
                   figures, carried, desText, lack, makeButton, makeEffects, closeAnimator, multipleAlchemyUI,
                   cancelBtn, okBtn, alaphCanvas, makeEffectsTime)

public:
    Ref<ScrollRect> formulas;
    std::vector<Ref<AlchemyMakings>> alchemyMakings;
    Ref<SceneObject> preview, makeEffects, multipleAlchemyUI;
    Ref<UIScrollBase> pad;
    Ref<Text> nameText, effectText, figures, carried, desText, lack;
    Ref<UIBtnBase> makeButton, closeAnimator, cancelBtn, okBtn;
    Ref<CanvasGroup> alaphCanvas;
    float makeEffectsTime = 3.3f;

    void OnChildStart() override;
    void OnOpenStart() override;
    void Refresh(const Args& args) override;
    void OnExit(const Args& args) override;
    void OnCloseStart() override;
    void OnCloseComplete() override;
    void OnDestroyed() override;

private:
    void Select(const Ref<AlchemyEntity>& pill);
    void ShowFormulas();
    void MakeButtonOnClick();
    Method Burn();
    void CloseAnimatorButtonOnClick();
    void StopEffects();
    void EndMaking();
    void MakeOne(const Ref<AlchemyEntity>& pill);
    void CancelBtnOnClick();
    void OkBtnOnClick();
    void EndOffer();
    void OpenReward(const Ref<IRewardObject>& reward);

    UIList<FormulaItem> formulaList{"AlchemyUI/FormulaItem"};
    Ref<AlchemyEntity> selected, making;  // making: what burns, or waits for an answer
};

// A scroll was found: what it teaches.
class GetFormulaUI : public UIViewBase {
    LAMPLIT_OBJECT(GetFormulaUI, (UIViewBase), title, propDes, describe, effectText, icon, lit, get)

public:
    Ref<Text> title, propDes, describe, effectText;
    Ref<Image> icon, lit;
    Ref<UIBtnBase> get;
    void OnChildStart() override { get->AddListener({this, &GetFormulaUI::Back}); }
    void Refresh(const Args& args) override;
};
