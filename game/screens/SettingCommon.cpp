/*
 * Ties the controls of a settings page to the stored settings, in both directions. OnChildStart
 * hooks up the listeners, which write a change straight to Setting or Language; Refresh goes the
 * other way and sets the controls from what is stored. ShowGyro and ShowTouchTab then hide or
 * disable what the device or the player's progress doesn't allow. OfferPage is shared with derived
 * screens for their own page buttons.
 */
#include "game/screens/SettingCommon.h"

#include "BuildSettings.h"
#include "framework/core/events/EventKeys.h"
#include "framework/data/Channel.h"
#include "framework/data/SDKManager.h"
#include "framework/ui/Setting.h"
#include "framework/ui/UIController.h"
#include "game/flow/AboveFlow.h"

// Its presence in the local store is what counts: Refresh asks for the key, not for the value 1
// that is written.
constexpr const char* speedFound = "MoveCompleteOpen";
// The order is that of languageToggle: Refresh picks index 0 for Chinese and 1 for English, so the
// two must change together.
constexpr int languages[] = {Language::Chinese, Language::English};

void SettingCommon::OnChildStart() {
    musicSlider->changed.Add([](float value) { Setting::audioSetting.SetMusicVolume(value); });
    volumeSlider->changed.Add([](float value) { Setting::audioSetting.SetAudioVolume(value); });
    mute->AddListener([](bool on) { Setting::audioSetting.SetMute(on); });
    for (size_t i = 0; i < languageToggle.size(); i++)
        languageToggle[i]->AddListener([i](bool on) {
            // The listener gets both states, and the toggle being switched off must not choose its
            // language again.
            if (on) Language::ChangeLanguage(languages[i]);
        });
    for (size_t i = 0; i < qulityToggle.size(); i++)
        qulityToggle[i]->AddListener([i](bool on) {
            // The index is cast to QualityType, so the toggles must stand in the order of that
            // enum.
            if (on) OnSelectQulity(int(i));
        });
    senestivitySlider->changed.Add({this, &SettingCommon::OnSenstivityChange});
    gyroSwitch->AddListener({this, &SettingCommon::OnGyroOpen});
    gyroSlider->changed.Add([](float value) { Setting::controllerSetting.SetGyroSensitivity(value); });
    uiSetBtn->AddListener({this, &SettingCommon::OnUISetting});
    OfferPage(ysBtn, "privacy_cn.html",
              [](auto& address) { SDK::SDKManager::GetInstance().MyCommonSDK->OpenWebPage(address); });
}

// The address is the site, a slash and the page, so the configured site should carry no slash at
// its end. With no site the button may still show, but can't be pressed.
void SettingCommon::OfferPage(const Ref<UIBtnBase>& button, const std::string& page,
                              std::function<void(const std::string&)> open) {
    std::string site = BuildSettings::website;
    button->OnActive(Channel::isChina());
    button->interactable = !site.empty();
    // Copies are captured, because the references passed in may be gone by the time of the click.
    button->AddListener([=] { open(site + "/" + page); });
}

// Without arguments the page counts as opened from the menu.
void SettingCommon::Refresh(const Args& args) {
    enterMode = args.empty() ? 1 : args[0].As<int>();
    musicSlider->value(Setting::audioSetting.musicVolume.value());
    volumeSlider->value(Setting::audioSetting.audioVolume.value());
    mute->isOn(Setting::audioSetting.mute.value());
    // The comparison serves as the index: false is 0, true is 1. A language other than English
    // therefore lights the first toggle.
    languageToggle.at(Language::currentLanguage() == Language::English)->isOn(true);
    // at() throws if the stored quality has no toggle.
    qulityToggle.at(size_t(Setting::graphicSetting.quality.value()))->isOn(true);
    senestivitySlider->value(Setting::controllerSetting.sensitivity.value());
    sensitivityTip->SetActive(!LocalFileMgr::ContainKey(speedFound));
    gyroSwitch->isOn(Setting::controllerSetting.gyro.isOpen);
    gyroSlider->value(Setting::controllerSetting.gyro.value());
    ShowGyro();
    ShowTouchTab();
}

// The tab holds the gyroscope and the moving of controls. Without a gyroscope and before the
// ranged lesson is done, both are missing and the tab goes.
void SettingCommon::ShowTouchTab() {
    bool moves = AboveFlow::completeTeaching(TeachingName::RangedAttackTeaching);
    uiSetBtn->sceneObject().parent()->SetActive(moves);
    bool isNeeded = moves || Device::hasGyroscope();
    touchTab->sceneObject().SetActive(isNeeded);
    // The player must not be left on a page whose tab has just vanished, so the first one is
    // chosen.
    if (!isNeeded && touchTab->isOn()) tabs->NotifyToggleOn(0);
}

void SettingCommon::OnSelectQulity(int level) {
    Setting::graphicSetting.quality.WriteData(QualityType(level));
    EventCenter::Dispatch(Events::OnQualityChange);
}

// The first change with the tip in view puts it away for good, by writing the key that Refresh
// looks for.
void SettingCommon::OnSenstivityChange(float value) {
    if (sensitivityTip->activeSelf()) {
        sensitivityTip->SetActive(false);
        LocalFileMgr::SetInt(speedFound, 1);
    }
    Setting::controllerSetting.SetSensitivity(value);
}

void SettingCommon::OnGyroOpen(bool open) {
    Setting::controllerSetting.SetGyroOpen(open);
    ShowGyro();
}

void SettingCommon::ShowGyro() {
    bool isOpen = Setting::controllerSetting.gyro.isOpen;
    // The parents are switched, so that whatever else stands in the same row goes too.
    for (SceneObject* control : {&gyroSwitch->sceneObject(), &gyroSlider->sceneObject()})
        control->parent()->SetActive(Device::hasGyroscope());
    gyroSlider->interactable = isOpen;
    openLabel->SetKey(isOpen ? "726" : "727");
}

void SettingCommon::OnUISetting() {
    // Mode 1 gives 1, any other mode 0.9.
    float background = enterMode == 1 ? 1 : 0.9f;  // a level shows through
    UIController::Open("DIYGameUI", UITweenType::None, {background});
}
