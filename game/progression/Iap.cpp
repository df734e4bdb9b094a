/*
 * Takes a request for an advertisement or a payment from its start to its answer. GetIap finds or
 * makes the object for a table row and keeps it in IapDic. OnTryGetReward stores the callback and
 * the result through Begin; the reply of the advertisement SDK or the shop then leads to End,
 * which counts a success and calls back. An empty result means that no request is open, and
 * replies that come then are dropped.
 */
#include "game/progression/Iap.h"

#include "engine/platform/Device.h"
#include "framework/core/run/EndOfRun.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/data/EncryptionHelper.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/data/SDKManager.h"

using Project::Data::AdsData;
using Project::Data::IapData;
using SDK::AdSDKBase;
using SDK::SDKManager;

template <class Kind, class Row>
static Ref<Iap> FindIap(const Row& row) {
    // Both kinds share this list and are compared by ID alone, so an advertisement and a product
    // must not have the same ID.
    for (auto& iap : Iap::IapDic)
        if (iap->dbData().ID == row.ID) return iap;
    // Clear is registered with the first entry only. As it empties the list, the next run
    // registers it again.
    if (Iap::IapDic.empty()) EndOfRun::Add(&Iap::Clear);
    return Iap::IapDic.emplace_back(New<Kind>(row));
}
void Iap::Clear() {
    for (auto& iap : IapDic) {
        iap->onRewardCallback = nullptr;
        iap->result = nullptr;
    }
    IapDic.clear();
}
Ref<Iap> Iap::GetIap(const AdsData& row) {
    return FindIap<AdsIap>(row);
}
Ref<Iap> Iap::GetIap(const IapData& row) {
    return FindIap<Currency>(row);
}

Ref<Currency> Iap::GetIapBySku(const std::string& sku) {
    for (auto& iap : IapDic)
        if (auto currency = Ref<Iap>(iap).As<Currency>(); currency && currency->sku() == sku) return currency;
    return {};
}

static std::string CounterKey(const Iap& iap, const char* counter) {
    return "Iap" + std::to_string(iap.dbData().ID) + counter;
}

int Iap::totalGetCount() const {
    return LocalFileMgr::GetInt(CounterKey(*this, "totalCount"));
}

int Iap::totayGetCount() const {
    std::string key = CounterKey(*this, "todayCount");
    // The reset for a new day happens on reading, so today's count has to be read through this
    // method and not straight from the file.
    TimeHelper::IsNewDay(key, [&] { LocalFileMgr::SetInt(key, 0); });
    return LocalFileMgr::GetInt(key);
}

// Replaces whatever request was open, whose callback then never runs; the caller has to wait for
// End first.
void Iap::Begin(Answer callback, const Pin<IapResult>& request, bool skipConsume) {
    onRewardCallback = std::move(callback);
    result = request;
    result->skipConsume = skipConsume;
}

void Iap::End(IapResultMessage message) {
    // Both members are emptied before the callback runs, so it may start another request on this
    // object, and a second End finds nothing to answer.
    auto ended = std::exchange(result, nullptr);
    auto answer = std::exchange(onRewardCallback, nullptr);
    if (!ended) return;  // closed after it was watched
    ended->result = message;
    if (ended->isSuccess()) {
        // Read before writing, so that yesterday's count is reset first: with 3 from yesterday,
        // today's first success stores 1, not 4.
        int today = totayGetCount();
        LocalFileMgr::SetInt(CounterKey(*this, "todayCount"), today + 1);
        LocalFileMgr::SetInt(CounterKey(*this, "totalCount"), totalGetCount() + 1);
    }
    answer(ended);
}

bool AdsIap::CanPay() const {
    auto& ads = SDKManager::GetInstance().MyAdSDK;
    // Without an SDK, or in a state other than Normal, only Skip still counts as payable.
    if (iapState() != IapState::Normal || !ads) return iapState() == IapState::Skip;
    return adsType() == AdsType::Interstitial ? ads->InterstitialAdIsReady()
                                              : adsType() == AdsType::Reward && ads->RewardVideoAdIsReady();
}

std::string AdsIap::OnTryGetReward(Answer callback, const Pin<IapResult>& request, bool skipConsume) {
    Begin(std::move(callback), request, skipConsume);
    if (skipConsume) return End(IapResultMessage::Success), "";
    auto show =
        adsType() == AdsType::Interstitial ? &AdSDKBase::ShowInterstitialAd : &AdSDKBase::ShowRewardVideoAd;
    (*SDKManager::GetInstance().MyAdSDK.*show)(row.Point, [self = Ref<AdsIap>(this)](auto state) {
        if (self) self->OnStateChanged(state);
    });
    return "";
}

void AdsIap::OnStateChanged(SDK::E_AdCallBackState state) {
    using enum SDK::E_AdCallBackState;
    // Rewarded ends the request, so the Close that follows has no effect. Close without Rewarded
    // before it is a failure.
    if (state == Rewarded) return End(IapResultMessage::Success);
    if (state == Close || state == DisplayFailed) return End(IapResultMessage::Fail);
    // Start and Display can both arrive for one advertisement, so onShown must bear being called
    // twice.
    if ((state == Start || state == Display) && result && result->onShown) result->onShown();
}

bool Currency::CanPay() const {
    return iapState() == IapState::Skip || (iapState() == IapState::Normal && Device::isNetworkReachable());
}

std::string Currency::OnTryGetReward(Answer callback, const Pin<IapResult>& request, bool skipConsume) {
    Begin(std::move(callback), request, skipConsume);
    if (skipConsume) return End(IapResultMessage::Success), "";
    // If no payment begins, the failure is answered inside this call. Otherwise the request stays
    // open until OnCallBack.
    if (!startPayment || !startPayment(sku())) return End(IapResultMessage::Fail), "";
    return EncryptionHelper::MD5Encrypt(sku() + TimeHelper::now().ToString());
}

void Currency::OnCallBack(const std::string& reply) {
    // With these arguments broken text gives a discarded value instead of an exception, and
    // members that are absent or not strings are read as "".
    Json json = Json::parse(reply, nullptr, false);
    auto text = [&](const char* member) {
        return json.is_object() && json.contains(member) && json[member].is_string()
                   ? json[member].get<std::string>()
                   : "";
    };
    if (!result || text("sku") != sku()) return;
    result->plantOrder = text("plantOrder");
    // Only the JSON boolean true is a success; a missing member, 1 or "true" counts as a failure.
    End(json.value("isPurchase", Json()) == true ? IapResultMessage::Success : IapResultMessage::Fail);
}
