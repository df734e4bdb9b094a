#include "game/store/BulletUI.h"

#include "framework/core/events/EventKeys.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/CommonPopup.h"
#include "game/progression/Offer.h"
#include "game/progression/RewardUI.h"

void BulletUIItem::Buy() {
    int station = offer->reward->stationCode();
    if (station == 2) return CommonPopup::Ask("704");
    if (station != 0) return;
    Offer::Ask(offer->reward, [](const Ref<RewardBag>& reward) {
        EventCenter::Dispatch(Events::BulletCreat, int(reward->content.front()->finalCount));
        RewardUI::OpenRewardUI(reward);
        AudioManager::PlayUI("zidan_cg");
    });
}

void BulletUI::Refresh(const Args&) {
    items.Fill(scrollRect->content, StoreOffer::At("BulletUI"),
               [](BulletUIItem& item, auto& offer) { item.SetItem(offer); });
    canvasGroup->alpha = 0;
    canvasGroup->FadeTo(1, 0.5f).Unscaled();
}
