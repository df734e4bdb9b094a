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
    // The card is as long as what it says.
    constexpr float width = 780, around = 544;
    auto& card = RectTransform::Get(canvas->sceneObject().parent()->transform());
    float height = rewardDes->preferredSize(width).y;
    rewardDes->rectTransform().sizeDelta({width, height});
    card.sizeDelta({card.sizeDelta().x, height + around});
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
