#include "game/progression/RewardUI.h"

#include "framework/kit/AudioManager.h"

void RewardUI::Refresh(const Args& args) {
    canvas->alpha = 0;
    AudioManager::PlayUI("UI_reward");
    auto reward = args.empty() ? Ref<IRewardObject>() : args[0].As<Ref<IRewardObject>>();
    if (!reward) return;
    PopupDi->enabled(!UIController::Get("AlchemyUI")->isVisiable());
    title->text = reward->GetText("Title");
    rewardDes->text = reward->GetText("GetDes");
    reward->GetIcon("High", [self = Ref<RewardUI>(this)](const Pin<Sprite>& sprite) {
        if (!self) return;
        self->icon->sprite = sprite;
        self->icon->enabled(sprite != nullptr);
        self->canvas->FadeTo(1, 0.2f).Unscaled();
    });
    reward->GetIcon("High.lit", [self = Ref<RewardUI>(this)](const Pin<Sprite>& sprite) {
        if (!self) return;
        self->lit->sprite = sprite;
        self->lit->enabled(sprite && sprite != self->icon->sprite);
    });
}
