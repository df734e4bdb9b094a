#include "framework/ui/ButtonConfig.h"

#include "engine/ui/Selectable.h"
#include "framework/data/Analytics.h"
#include "framework/ui/AboveUI.h"

namespace Module {

bool ButtonConfig::Admit(Selectable& control) const {
    if (isAllowed()) return true;
    if (logical == NoChannelLogical::Uninteractive) control.interactable = false;
    if (logical == NoChannelLogical::Hide) control.sceneObject().SetActive(false);
    return false;
}

void ButtonConfig::Tell(const std::string& name) const {
    if (Has(flag, UIButtonFlag::Analystics))
        Analytics::SendEvent(Config::globleConfig().ButtonAnalyticsType, name, 0);
}

void ButtonConfig::Sound() {
    if (Has(flag, UIButtonFlag::NoAudio)) return;
    if (audio.empty()) audio = Config::globleConfig().commonButtonAudio;
    if (!audio.empty()) AboveUI::playSound(audio);
}

}  // namespace Module
