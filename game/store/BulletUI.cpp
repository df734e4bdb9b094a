/*
 * Lists bullet offers and handles the purchase of one. Refresh turns the configured id lists into
 * offers, fills the scroll list and fades it in; once Buy gets its reward back, it announces the
 * amount and opens the reward screen.
 */
#include "game/store/BulletUI.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/CommonPopup.h"
#include "game/data/DataMgr.h"
#include "game/progression/Offer.h"
#include "game/progression/RewardUI.h"

void BulletUIItem::Buy() {
    // Only code 0 goes on to the purchase; 2 brings up text 704 instead, and other codes do
    // nothing.
    int station = offer->reward->stationCode();
    if (station == 2) return CommonPopup::Ask("704");
    if (station != 0) return;
    Offer::Ask(offer->reward, [](const Ref<RewardBag>& reward) {
        EventCenter::Dispatch(Events::BulletCreat, int(reward->content.front()->finalCount));
        RewardUI::OpenRewardUI(reward);
        AudioManager::PlayUI("zidan_cg");
    });
}

// A list such as 3_7 is split into the ids 3 and 7. An id without a row yields no item, and the
// order of the lists is kept.
void BulletUI::Refresh(const Args&) {
    std::vector<Pin<StoreOffer>> offers;
    for (int list : dataIDs)
        for (auto& id : ExtendUtil::Split(DataMgr::CommonData(list), '_'))
            if (auto row = DataMgr::Instance().GetSqlService<Project::Data::AdsData>().WhereID(
                    ExtendUtil::ToInt(id)))
                offers.push_back(StoreOffer::Create(*row));
    items.Fill(scrollRect->content, offers, [](BulletUIItem& item, auto& offer) { item.SetItem(offer); });
    canvasGroup->alpha = 0;
    canvasGroup->FadeTo(1, 0.5f).Unscaled();
}
