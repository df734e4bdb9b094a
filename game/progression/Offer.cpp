/*
 * Turns an offer's id, or a page of a store, into reward bags and asks for their reward. Both
 * forms of Ask end in Request, which reports the click, starts the bag's request and calls the
 * granted callback only after a success. Pages and At both place table rows through PageIn, so
 * they agree on where a row stands; page 0 stands for rows that the store doesn't show.
 */
#include "game/progression/Offer.h"

#include <algorithm>

#include "framework/core/values/ExtendLists.h"
#include "framework/core/values/ExtendUtil.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/DataMgr.h"
#include "game/progression/Commercialize.h"

using Project::Data::AdsData;
using Project::Data::IapData;

namespace {

// A bag that runs a deed of the caller's along with its reward. The deed comes after RewardBag's
// own grant and is called without a test, so it must not be empty; Bag makes sure of that.
class PaidDeed : public RewardBag {
    LAMPLIT_OBJECT(PaidDeed, (RewardBag))

public:
    using RewardBag::GetReward;
    PaidDeed(const Ref<Iap>& iap, std::function<void()> deed) : RewardBag(iap), deed(std::move(deed)) {}

    float GetReward(float count, RewardFlag flag) override {
        float granted = RewardBag::GetReward(count, flag);
        deed();
        return granted;
    }

private:
    const std::function<void()> deed;
};

// Only one of both stores takes money.
int PageIn(const std::string& store, const IapData& row) {
    return store == "StoreUI" ? row.type : 0;
}
int PageIn(const std::string& store, const AdsData& row) {
    bool takesMoney = store == "StoreUI";
    // "1" is shown in both stores, "3" only in StoreUI and "2" only in the other. A row with "2"
    // and type 4 is on page 4 there and on page 0, so nowhere, in StoreUI.
    if (row.adsArg1 != "1" && row.adsArg1 != (takesMoney ? "3" : "2")) return 0;
    return takesMoney ? ExtendUtil::ToInt(row.adsArg2) : row.type;
}

template <class Row>
int LastPage(const std::string& store) {
    // Stays 0 when no row has a page in this store.
    int last = 0;
    for (auto& row : DataMgr::Instance().GetSqlService<Row>().tableList())
        last = std::max(last, PageIn(store, row));
    return last;
}

template <class Row>
void Collect(const std::string& store, int page, std::vector<Pin<RewardBag>>& bags) {
    for (auto& row : DataMgr::Instance().GetSqlService<Row>().tableList())
        if (PageIn(store, row) == page) bags.push_back(Commercialize::GetRewardBag(row));
}

void Request(const Pin<RewardBag>& bag, const Offer::Granted& granted, IapRewardFlag flags, bool mission) {
    AnalyticsEvent::SendEvent(AnalyticsType::AdsBtnClick, std::to_string(bag->dbData().ID), mission);
    // The callback holds a Pin because the caller's own may be gone before an advertisement or
    // payment answers, and IapResult has only a Ref to the bag.
    bag->GetReward(
        [granted, bag](const Pin<IapResult>& result) {
            if (result->isSuccess() && granted) granted(Ref<RewardBag>(bag));
        },
        flags);
}

}  // namespace

void Offer::Show(int id, bool mission) {
    AnalyticsEvent::SendEvent(AnalyticsType::AdsShow, std::to_string(id), mission);
}

Pin<RewardBag> Offer::Bag() const {
    auto bag = Commercialize::GetRewardBag(id);
    // The new bag takes over nothing but the Iap, so product has to be set after this exchange.
    if (bag && deed) bag = New<PaidDeed>(Ref<Iap>(bag->iap), deed);
    if (bag) bag->product = times;
    return bag;
}

void Offer::Ask(const Offer& offer, const Granted& granted) {
    auto bag = offer.Bag();
    // For an unknown id the callback never runs; there is only the log entry.
    if (!bag) return Log::Error("there is no offer ", offer.id);
    Request(bag, granted, offer.flags, false);
}

void Offer::Ask(const Pin<RewardBag>& bag, const Granted& granted, IapRewardFlag flags) {
    Request(bag, granted, flags, true);
}

int Offer::Pages(const std::string& store) {
    return std::max(LastPage<AdsData>(store), LastPage<IapData>(store));
}

std::vector<Pin<RewardBag>> Offer::At(const std::string& store, int page) {
    std::vector<Pin<RewardBag>> bags;
    Collect<AdsData>(store, page, bags);
    if (Currency::startPayment) Collect<IapData>(store, page, bags);
    // Judged at the moment of the call, so a list kept for longer can go stale, for instance when
    // a level begins or ends.
    std::erase_if(bags, [](auto& bag) { return bag->stationCode() != 0; });
    // Advertisements come first, then by index: one with index 5 stands before a product with
    // index 1. Equal entries keep the order of their table.
    std::stable_sort(bags.begin(), bags.end(), [](auto& a, auto& b) {
        return std::pair(!a->isAds(), a->index()) < std::pair(!b->isAds(), b->index());
    });
    return bags;
}
