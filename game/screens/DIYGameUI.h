#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UILocation.h"
#include "framework/ui/UIToggle.h"
#include "game/screens/battle/BattleControl.h"

// A control of the battle screen that can be moved; lit while it is the chosen one.
class GameUISettingButton : public UILocationWrite {
    LAMPLIT_OBJECT(GameUISettingButton, (UILocationWrite), bgLight)

public:
    static constexpr bool bindsByName = true;
    Ref<Image> bgLight;

    // For keys some are not seen, and have no place.
    bool isThere() const { return PlayerInputCtrl::byTouch() || Control()->isSeen; }
    void ResetValue() override { Control()->Arrange(), isChanged = false; }
    void Light(bool on) {
        if (bgLight) bgLight->sceneObject().SetActive(on);
    }
    void OnBeginDragItem(Vector2 place) override {
        UILocationWrite::OnBeginDragItem(place);
        Light(true);
    }
    void OnDisabled() override { Light(false); }

private:
    Ref<BattleControl> Control() const { return sceneObject().GetComponent<BattleControl>(); }
};

// Where the player moves the controls of the battle screen, and sets their size and opacity.
class DIYGameUI : public UIViewBase, public ILocationSettingUI {
    LAMPLIT_OBJECT(DIYGameUI, (UIViewBase), recTransform, write, up, down, left, right, scaleSlide,
                   alphaSlide, scalePercent, alphaPercent, moveSpeed, drop, dropPannle, back, reset, save,
                   unSelect, bg, chiYao)

public:
    Ref<RectTransform> recTransform;  // where controls may go
    std::vector<Ref<GameUISettingButton>> write;
    Ref<GameUISettingButton> currentWrite;  // the chosen one
    Ref<UIBtnBase> up, down, left, right;
    Ref<Slider> scaleSlide, alphaSlide;
    Ref<Text> scalePercent, alphaPercent;
    float moveSpeed = 100;  // by an arrow that is held, in units a second
    Ref<UIToggle> drop;     // folds the panel away; its first child is the arrow
    Ref<RectTransform> dropPannle;
    Ref<UIBtnBase> back, reset, save, unSelect;
    Ref<Image> bg;
    Ref<SceneObject> chiYao;  // the pill, once one knows it

    std::string uiName() const override { return BattleControl::Layout(); }
    Rect uiRect() const override { return recTransform->rect(); }
    void OnChildStart() override;
    void Refresh(const Args& args) override;  // {opacity of the background}
    void OnFrame() override;
    void OnExit(const Args&) override { OnBack(); }
    void OnCloseComplete() override { drop->isOn(true); }

    void OnSelect(const Ref<UILocationWrite>& item);
    void OnUnSelect();
    void OnScaleSlide(float value);
    void OnAlphaSlide(float value);
    void OnUp(ButtonTriggerType) { Nudge({0, step}); }
    void OnDown(ButtonTriggerType) { Nudge({0, -step}); }
    void OnLeft(ButtonTriggerType) { Nudge({-step, 0}); }
    void OnRight(ButtonTriggerType) { Nudge({step, 0}); }
    void OnPointUp(float time) { Glide({0, 1}, time); }
    void OnPointDown(float time) { Glide({0, -1}, time); }
    void OnPointLeft(float time) { Glide({-1, 0}, time); }
    void OnPointRight(float time) { Glide({1, 0}, time); }
    void OnDrop(bool on);
    void OnBack();
    void OnResetValue();
    void Save();
    void ResetValue();

private:
    static constexpr float step = 5;
    void Nudge(Vector2 way);
    void Glide(Vector2 direction, float time);
    void ShowItems();
    void ShowValues();
    void Leave();
    void Reset();

    float unfolded = 0;  // where the panel hangs
    bool isForTouch = true;
};
