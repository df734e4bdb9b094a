#pragma once

#include "game/player/PlayedRun.h"
#include "game/screens/ResultUI.h"

class FailUI : public ResultUI {
    LAMPLIT_OBJECT(FailUI, (ResultUI), bulletText)

public:
    FailUI() : ResultUI({"301", "302", "303"}, "1507", "1507") {}

    Ref<Text> bulletText;

    void Refresh(const Args& args) override {
        ResultUI::Refresh(args);
        bulletText->text = std::to_string(PlayedRun::last.shots);
    }
};
