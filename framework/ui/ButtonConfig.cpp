#include "framework/ui/ButtonConfig.h"

#include "framework/data/Analytics.h"
#include "framework/ui/AboveUI.h"

namespace Module {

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
