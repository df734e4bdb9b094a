#include "game/screens/BuffSelect.h"

#include "framework/kit/AudioManager.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "game/flow/BattleController.h"
#include "game/progression/Offer.h"

constexpr int healing = 30603;

void BuffSelect::OnChildStart() {
    back->AddListener({this, &BuffSelect::Back});
    resetHP->AddListener({this, &BuffSelect::ClickResetHP});
}

void BuffSelect::OnOpenStart() {
    BattleController::Pause(winName);
    desText->text = Language::GetContent(isDream ? "2808" : "2804");
    btnText->text = Language::GetContent(isDream ? "2809" : "2805");
}

void BuffSelect::OnCloseComplete() {
    BattleController::Continue(winName);
}

void BuffSelect::ClickResetHP() {
    Offer::Ask({healing}, [self = Ref(this)](auto&) {
        AudioManager::PlayUI("Blessed");
        auto leave = [self] {
            if (self) self->Back();
        };
        CommonPopup::Ask("2810", {{leave, CommonPopup::ok}});
    });
}
