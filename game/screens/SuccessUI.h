#pragma once

#include "framework/kit/AudioManager.h"
#include "game/player/PlayedRun.h"
#include "game/screens/ResultUI.h"

class SuccessUI : public ResultUI {
    LAMPLIT_OBJECT(SuccessUI, (ResultUI), alchemytText)

public:
    SuccessUI() : ResultUI({"401", "402", "303"}, "2008", "2009") {}

    Ref<Text> alchemytText;

    void Refresh(const Args& args) override {
        ResultUI::Refresh(args);
        AudioManager::PlayUI("Curtain_won");
        alchemytText->text = std::to_string(PlayedRun::last.pills);
    }
};
