#include "game/screens/ResultUI.h"

#include "framework/core/objects/Tools.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/Language.h"
#include "game/flow/BattleController.h"
#include "game/player/PlayedRun.h"

void ResultUI::Refresh(const Args& args) {
    if (!args.empty()) {
        auto* next = std::any_cast<Callback<>>(args[0].Get<std::any>());
        callBack = next ? *next : nullptr;
    }
    auto& level = BattleController::ctrlProcedure();
    if (!level || !level->mission) return;
    int hours, minutes, seconds;
    Tools::Float2Time(level->gameTime, hours, minutes, seconds);
    timeText->text =
        ExtendUtil::Format(Language::GetContent(hours > 0 ? time : shortTime), {hours, minutes, seconds});
    difficulty->text = Language::GetContent(diffuculte[size_t(level->mission->difficulte)]);
    deatthText->text = std::to_string(PlayedRun::last.deaths);
    killText->text = std::to_string(PlayedRun::last.kills);
    if (!PlayedRun::last.ending.empty()) title->text = Language::GetContent(PlayedRun::last.ending);
}

void ResultUI::OnClickDoneBtn() {
    sceneObject().SetActive(false);
    std::exchange(callBack, nullptr)();
}
