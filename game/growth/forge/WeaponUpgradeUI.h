#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/PartTween.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIList.h"
#include "framework/ui/UIScrollBase.h"
#include "game/player/CoveringView.h"
#include "game/player/PlayerFigures.h"
#include "game/player/weapons/Weapon.h"

// One of the forge's two fires, with the next weapon that can be made better there, and its price.
class ForgeFire : public UIBtnBase {
    LAMPLIT_OBJECT(ForgeFire, (UIBtnBase), weaponName, weaponLevel, price, cost)

public:
    static constexpr bool bindsByName = true;
    Ref<Text> weaponName, weaponLevel, cost;
    Ref<SceneObject> price;
    void Show(bool swords);
};

// The forge's door: swords or talismans.
class WeaponUpgradeSelectUI : public UIViewBase {
    LAMPLIT_OBJECT(WeaponUpgradeSelectUI, (UIViewBase), sword_Btn, symbol_Btn)

public:
    Ref<ForgeFire> sword_Btn, symbol_Btn;
    void OnChildStart() override;
    void Refresh(const Args& args) override;

private:
    void OpenSwordGradeUI();
    void OpenSymbolGradeUI();
};

// A weapon in the forge's list.
class WeaponToggle : public Component {
    LAMPLIT_OBJECT(WeaponToggle, (Component), weaponName, level, icon, lit, Obj_WearingNotice)

public:
    static constexpr bool bindsByName = true;
    Ref<Text> weaponName, level;
    Ref<Image> icon, lit;
    Ref<SceneObject> Obj_WearingNotice;  // it is carried
    void Show(WeaponEntity& weapon);
};

// One number of a weapon: now, at the next level, and how far it can go.
class UpgradeSlider : public Component {
    LAMPLIT_OBJECT(UpgradeSlider, (Component), attName, currentLabel, maxLabel, currentSlider, nextSlider)

public:
    static constexpr bool bindsByName = true;
    Ref<Text> attName, currentLabel, maxLabel;
    Ref<Image> currentSlider, nextSlider;
    void Refesh(const Weapon& weapon, const std::string& name, PlayerFigures::Field field);
};

// The forge. Its argument is the kind of weapon (WeaponType), swords without one.
class WeaponUpgradeUI : public CoveringView {
    LAMPLIT_OBJECT(WeaponUpgradeUI, (CoveringView), toggle_Scroll, preview, pad, upEffect, weaponName,
                   weaponLevel, upgradeSliders, upgradeCost, costIcon, complete, upgradeBtn, resetGradeBtn,
                   Obj_resetGradeWatchPopup, txt_watchPopupResetContent, btn_WatchPopupAffirm,
                   btn_WatchPopupCancel)

public:
    Ref<ScrollRect> toggle_Scroll;
    Ref<SceneObject> preview, costIcon, complete, Obj_resetGradeWatchPopup;
    Ref<UIScrollBase> pad;
    Ref<PartTween> upEffect;
    Ref<Text> weaponName, weaponLevel, upgradeCost, txt_watchPopupResetContent;
    Ref<RectTransform> upgradeSliders;
    Ref<UIBtnBase> upgradeBtn, resetGradeBtn, btn_WatchPopupAffirm, btn_WatchPopupCancel;

    void OnChildStart() override;
    void OnCloseStart() override;
    void OnOpenStart() override;
    void OnCloseComplete() override;
    void Refresh(const Args& args) override;
    void OnExit(const Args& args) override;

private:
    void SelectWeapon(const Ref<WeaponEntity>& weapon);
    void ShowList();
    void UpgradeWeapon();
    void ResetGradeEvent();
    void ResetGradeAffirm();
    void ResetGradeCancel() { Obj_resetGradeWatchPopup->SetActive(false); }

    UIList<WeaponToggle> toggles{"WeaponUpgradeUI/WeaponToggle"};
    UIList<UpgradeSlider> sliders{"WeaponUpgradeUI/UpgradeSlider"};
    bool isMeleeWeapon = true;
    Ref<WeaponEntity> current;
    double boughtAt = -100;
};
