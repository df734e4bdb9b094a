#include "game/store/ShopItem.h"

#include <cmath>

#include "framework/core/ExtendUtil.h"
#include "framework/ui/Language.h"
#include "game/data/AnalyticsEvent.h"
#include "game/progression/RewardUI.h"

void ShopItem::SetItem(const Pin<RewardBag>& bag) {
    reward = bag, offer = nullptr;
    xueYueIcon->SetActive(false);
    auto currency = Ref<Iap>(bag->iap).As<Currency>();
    float sale = currency ? currency->row.sale : 0;
    Show(std::abs(sale) > 0.001f
             ? std::to_string(int(std::lround((1 - sale) * 100))) + "%\n" + Language::GetContent("1756")
             : "");
}

void ShopItem::SetItem(const Pin<StoreOffer>& value, bool isBloodMoon) {
    static const char* const labels[] = {"", "906", "907", "932", "933", "934", "935", "936"};
    reward = value->reward, offer = value;
    xueYueIcon->SetActive(isBloodMoon);
    int label = value->row.SVLabel;
    Show(label > 0 && label < int(std::size(labels)) ? Language::GetContent(labels[label]) : "");
}

void ShopItem::Show(const std::string& badge) {
    bool isGet = offer && offer->isGet();
    auto currency = Ref<Iap>(reward->iap).As<Currency>();
    title->text = reward->GetText("Title");
    picture->Show(*reward, "");
    for (size_t i = 0; i < rewardIcon.size(); i++) {
        bool isLine = i < reward->content.size();
        rewardIcon[i]->sceneObject().SetActive(isLine);
        if (!isLine) continue;
        auto& line = *reward->content[i];
        rewardIcon[i]->Show(line, "×" + Value(line.dbCount * reward->product).ToString());
    }
    off->text = badge;
    off->transform().parent()->sceneObject().SetActive(!badge.empty());
    costCount->text = currency ? currency->price() : "";
    adsBuy->SetActive(!currency && !isGet);
    remainTime->text = isGet ? offer->remainTime() : "";
    shopButton->interactable = !isGet;
}

void ShopItem::OnFrame() {
    if (!offer || shopButton->interactable) return;
    if (offer->isGet())
        remainTime->text = offer->remainTime();
    else
        Show(off->text);
}

void ShopItem::Buy() {
    if (offer) AnalyticsEvent::SendEvent(AnalyticsType::AdsBtnClick, std::to_string(offer->row.ID), true);
    // Meanwhile the item may show something else.
    auto granted = [self = Ref<ShopItem>(this), offer = offer](const Pin<IapResult>& result) {
        if (!result->isSuccess()) return;
        RewardUI::OpenRewardUI(result->reward);
        if (offer) offer->OnGet();
        if (self && self->reward.Get() == result->reward.Get()) self->Show(self->off->text);
    };
    reward->GetReward(granted, offer ? IapRewardFlag::NoPiaoZi : IapRewardFlag::None);
}
