/*
 * Turns the store's bags into offers that know when they can be had again. At fetches the bags and
 * Create picks the kind of offer. What was taken is kept in LocalFileMgr under keys ending in the
 * row's ID, so offers can be made anew at any time without losing it. OnGet writes that record
 * after a grant, and isGet may clear it when its time is over, so it is more than a plain read.
 */
#include "game/store/StoreOffer.h"

#include <cmath>

#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/ui/Language.h"
#include "game/flow/Mission.h"
#include "game/progression/Commercialize.h"
#include "game/progression/Offer.h"

using Project::Data::AdsData;

// The first night's end.
static bool isBloodMoon() {
    // A mission that is not found counts as not complete.
    auto first = Mission::Find(Mission::firstNight);
    return first && first->isComplete();
}

Pin<StoreOffer> StoreOffer::Create(AdsData row) {
    // The count is swapped before the offer is built, so both the bag and the steps of AddCountBag
    // come from the raised one.
    if (isBloodMoon() && !row.rewardCount2.empty()) row.rewardCount = row.rewardCount2;
    if (row.adsArg3 == "0") return New<DailySupply>(row);
    if (row.adsArg3 == "1") return New<StoreTimeReward>(row);
    if (row.adsArg3 == "2") return New<AddCountBag>(row);
    return New<StoreOffer>(row);
}

StoreOffer::StoreOffer(AdsData row) : row(row), reward(Commercialize::GetRewardBag(row)) {}

std::vector<Pin<StoreOffer>> StoreOffer::At(const std::string& store, int page) {
    std::vector<Pin<StoreOffer>> offers;
    for (auto& bag : Offer::At(store, page)) {
        // A bag that is not watched for becomes a plain StoreOffer, whose isGet stays false.
        auto watched = Ref<Iap>(bag->iap).As<AdsIap>();
        offers.push_back(watched ? Create(watched->row) : New<StoreOffer>(bag));
    }
    return offers;
}

// Builds the page's offers just to ask them, which may also reset records whose time is over.
bool StoreOffer::IsGiftWaiting() {
    auto offers = At(Commercialize::Store(), 1);
    return std::any_of(offers.begin(), offers.end(),
                       [](auto& offer) { return offer->isGift() && !offer->isGet(); });
}

bool StoreOffer::isRaised() const {
    return isBloodMoon() && !row.rewardCount2.empty();
}

std::string StoreOffer::badge() const {
    // Labels 1 to 7 name a text. With 0 or a number out of range, the badge falls back to the
    // sale.
    static const char* const labels[] = {"", "906", "907", "932", "933", "934", "935", "936"};
    if (row.SVLabel > 0 && row.SVLabel < int(std::size(labels)))
        return Language::GetContent(labels[row.SVLabel]);
    auto product = Ref<Iap>(reward->iap).As<Currency>();
    // A sale of about 0 means none is set; without this check it would read as 100% off.
    if (!product || std::abs(product->row.sale) <= 0.001f) return "";
    // The sale is the part of the price still to be paid: 0.7 gives 30%.
    return std::to_string(std::lround((1 - product->row.sale) * 100)) + "%\n" + Language::GetContent("1756");
}

// Days are left out.
static std::string TimeLeft(std::chrono::milliseconds span, const char* withHours, const char* without) {
    // A moment already past counts as 0, so no negative time is shown.
    auto seconds = int(std::max<int64_t>(span.count() / 1000, 0));
    int hours = seconds / 3600 % 24;
    return ExtendUtil::Format(Language::GetContent(hours ? withHours : without),
                              {hours, seconds / 60 % 60, seconds % 60});
}

bool DailySupply::isGet() {
    // The reset for a new day has to come before the flag is read, or yesterday's would still
    // count.
    TimeHelper::IsNewDay(std::to_string(row.ID),
                         [this] { LocalFileMgr::SetBool(Key("DailySupply"), false); });
    return LocalFileMgr::GetBool(Key("DailySupply"));
}
std::string DailySupply::remainTime() {
    // Both texts are the same, so the form with hours stays even in the last hour.
    return TimeLeft(TimeHelper::remainTomorrow(), "2008", "2008");
}
void DailySupply::OnGet() {
    LocalFileMgr::SetBool(Key("DailySupply"), true);
}

bool StoreTimeReward::isGet() {
    // Once the stored moment is reached, the flag falls and the offer is there again.
    if (TimeHelper::now() >= LocalFileMgr::GetDateTime(Key("StoreTimeReward")))
        LocalFileMgr::SetBool(Key("StoreTimeRewardIsGet"), false);
    return LocalFileMgr::GetBool(Key("StoreTimeRewardIsGet"));
}
std::string StoreTimeReward::remainTime() {
    return TimeLeft(LocalFileMgr::GetDateTime(Key("StoreTimeReward")) - TimeHelper::now(), "2008", "918");
}
void StoreTimeReward::OnGet() {
    // With deadTune 3600 the offer is back an hour from now. The moment and the flag belong
    // together, as isGet needs both.
    LocalFileMgr::SetDateTime(Key("StoreTimeReward"), TimeHelper::now() + std::chrono::seconds(row.deadTune));
    LocalFileMgr::SetBool(Key("StoreTimeRewardIsGet"), true);
}

// A rewardCount of 10_20_30 gives the steps 10, 20 and 30. The bag then starts at the multiplier
// reached earlier today.
AddCountBag::AddCountBag(AdsData data) : StoreOffer(std::move(data)) {
    for (auto& count : ExtendUtil::Split(row.rewardCount, '_')) steps.push_back(ExtendUtil::ToInt(count));
    reward->product = float(beishu() + 1);
}

int AddCountBag::beishu() const {
    TimeHelper::IsNewDay(std::to_string(row.ID), [this] { LocalFileMgr::SetInt(Key("AddCountBag"), 0); });
    return LocalFileMgr::GetInt(Key("AddCountBag"));
}

// Whole division against the first step: 10, 20 and 30 give 0, 1 and 2, while 25 after 10 gives 1.
// There must be at least one step; a first step of 0 gives 0.
int AddCountBag::Beishu(size_t step) const {
    return steps[0] ? steps[step] / steps[0] - 1 : 0;
}

void AddCountBag::OnGet() {
    size_t now = 0;
    // Finds the step that the current multiplier stands for, the last one if several match and the
    // first if none does. With 10, 20 and 30 and product 2, that is step 1, so the next product is
    // 3, and after that it wraps round to 1.
    for (size_t step = 0; step < steps.size(); step++)
        if (Beishu(step) + 1 == int(reward->product)) now = step;
    int next = steps.empty() ? 0 : Beishu((now + 1) % steps.size());
    LocalFileMgr::SetInt(Key("AddCountBag"), next);
    reward->product = float(next + 1);
}
