#pragma once

#include "engine/ui/Slider.h"
#include "framework/ui/FontSetting.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIToggle.h"
#include "game/flow/BattleTypes.h"

// What the settings of the menu and those of a level share. Whatever is changed holds at once.
class SettingCommon : public UIViewBase {
    LAMPLIT_OBJECT(SettingCommon, (UIViewBase), musicSlider, volumeSlider, mute, languageToggle, qulityToggle,
                   senestivitySlider, sensitivityTip, tabs, touchTab, gyroSwitch, openLabel, gyroSlider,
                   uiSetBtn, ysBtn)

public:
    Ref<Slider> musicSlider, volumeSlider;
    Ref<UIToggle> mute;
    std::vector<Ref<UIToggle>> languageToggle, qulityToggle;  // by QualityType
    Ref<Slider> senestivitySlider;
    Ref<SceneObject> sensitivityTip;  // until the player has found a speed
    Ref<UIToggleGroup> tabs;
    Ref<UIToggle> touchTab;  // where a device has something to set there
    Ref<UIToggle> gyroSwitch;
    Ref<Label> openLabel;  // whether it is on
    Ref<Slider> gyroSlider;
    Ref<UIBtnBase> uiSetBtn;  // moves the controls
    Ref<UIBtnBase> ysBtn;     // privacy; Chinese shops

    int enterMode = 1;  // from the menu; 2 in a level

    static void OnSelectQulity(int level);
    void OnSenstivityChange(float value);
    void OnGyroOpen(bool open);
    void OnUISetting();

    void OnChildStart() override;
    void Refresh(const Args& args) override;  // {enterMode}

protected:
    // A page of the publisher's site that the player must be able to read in Chinese shops.
    static void OfferPage(const Ref<UIBtnBase>& button, const std::string& page,
                          std::function<void(const std::string& address)> open);

private:
    void ShowGyro();
    void ShowTouchTab();
};
