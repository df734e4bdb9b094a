#pragma once

#include "framework/kit/AudioManager.h"
#include "game/player/PlayedRun.h"
#include "game/screens/ResultUI.h"

class FailUI : public ResultUI {
    LAMPLIT_OBJECT(FailUI, (ResultUI), bulletText)

public:
    FailUI() : ResultUI({"301", "302", "303"}, "1507", "1507") {}

    Ref<Text> bulletText;

    void Refresh(const Args& args) override {
        ResultUI::Refresh(args);
        AudioManager::PlayUI("Curtain_lost");
        bulletText->text = std::to_string(PlayedRun::last.shots);
    }
};
