/*
 * Draws one store entry from a StoreOffer and sells it. SetItem fills in the whole entry, OnFrame
 * keeps the waiting time running and redraws once the offer is back, and Buy asks for the bag and
 * records the grant in the offer.
 */
#include "game/store/ShopItem.h"

#include "game/progression/Offer.h"
#include "game/progression/RewardUI.h"

void ShopItem::SetItem(const Pin<StoreOffer>& value) {
    offer = value;
    auto& reward = *offer->reward;
    bool isGet = offer->isGet();
    // A bag whose iap is no Currency has no price, so it shows the mark for watching instead.
    auto currency = Ref<Iap>(reward.iap).As<Currency>();
    std::string badge = offer->badge();
    title->text = reward.GetText("Title");
    picture->Show(reward, "");
    // The icons are a fixed set: spare ones are hidden, and lines beyond the last icon are not
    // drawn.
    for (size_t i = 0; i < rewardIcon.size(); i++) {
        bool isLine = i < reward.content.size();
        rewardIcon[i]->sceneObject().SetActive(isLine);
        if (!isLine) continue;
        auto& line = *reward.content[i];
        // A line of 50 in a bag with product 3 reads 150.
        rewardIcon[i]->Show(line, "×" + Value(line.dbCount * reward.product).ToString());
    }
    xueYueIcon->SetActive(offer->isRaised());
    off->text = badge;
    off->transform().parent()->sceneObject().SetActive(!badge.empty());
    costCount->text = currency ? currency->price() : "";
    adsBuy->SetActive(!currency && !isGet);
    remainTime->text = isGet ? offer->remainTime() : "";
    shopButton->interactable = !isGet;
}

void ShopItem::OnFrame() {
    // The button is off exactly while the offer is taken, as SetItem left it, so an entry that can
    // be had costs nothing per frame.
    if (!offer || shopButton->interactable) return;
    if (offer->isGet())
        remainTime->text = offer->remainTime();
    else
        SetItem(offer);
}

void ShopItem::Buy() {
    // Meanwhile the item may show something else.
    auto granted = [self = Ref<ShopItem>(this), offer = offer](const Ref<RewardBag>& reward) {
        RewardUI::OpenRewardUI(reward);
        // OnGet comes before SetItem, which asks isGet and would otherwise draw the offer as still
        // to be had.
        offer->OnGet();
        if (self && self->offer.Get() == offer.Get()) self->SetItem(offer);
    };
    Offer::Ask(offer->reward, granted, IapRewardFlag::NoPiaoZi);
}
