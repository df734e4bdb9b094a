#pragma once

#include <functional>
#include <vector>

#include "engine/object/Object.h"
#include "framework/core/values/Value.h"
#include "framework/data/AdSDK.h"
#include "game/data/StoreTables.h"

using namespace Module;

class RewardBag;

LAMPLIT_DEFINE_ENUM(IapResultMessage, Success, Fail)

// How the request for a bundle ended.
class IapResult : public Object {
public:
    const char* ClassName() const override { return "IapResult"; }

    explicit IapResult(const Ref<RewardBag>& reward) : reward(reward) {}
    const Ref<RewardBag> reward;
    IapResultMessage result = IapResultMessage::Success;
    bool isSuccess() const { return result == IapResultMessage::Success; }
    bool skipConsume = false;         // nothing was watched or paid
    std::string orderId, plantOrder;  // of a payment: ours and the shop's
    std::function<void()> onShown;    // the advertisement has come to the screen
};

LAMPLIT_DEFINE_ENUM(IapState, Normal, Invalid, Skip)  // offered, switched off, given away

LAMPLIT_DEFINE_ENUM(AdsType, Reward, Interstitial)

// What the player does for a bundle: watch an advertisement or pay. One for each row of AdsData and IapData,
// for the whole run. Screens don't ask it, they ask the bundle: RewardBag.
class Iap : public Object {
    LAMPLIT_OBJECT(Iap, ())

public:
    using Answer = std::function<void(const Pin<IapResult>&)>;

    static inline std::vector<Pin<Iap>> IapDic;  // in the order in which they were made
    static Ref<Iap> GetIap(const Project::Data::AdsData& row);
    static Ref<Iap> GetIap(const Project::Data::IapData& row);
    static Ref<class Currency> GetIapBySku(const std::string& sku);
    static void Clear();  // a request that nobody answered holds its bundle, and the bundle this

    virtual const Project::Data::IapSqlData& dbData() const = 0;
    IapState iapState() const { return IapState(dbData().switchStation); }

    virtual bool CanPay() const = 0;
    // One request at a time; the answer may come inside the call. With `skipConsume` nothing is watched or
    // paid. Gives the order's identifier when a payment was started.
    virtual std::string OnTryGetReward(Answer callback, const Pin<IapResult>& result, bool skipConsume) = 0;

    // Successes on this device, ever and today.
    int totalGetCount() const;
    int totayGetCount() const;

protected:
    void Begin(Answer callback, const Pin<IapResult>& request, bool skipConsume);
    void End(IapResultMessage message);  // answers, once a request

    Pin<IapResult> result;  // of the request under way

private:
    Answer onRewardCallback;
};

class AdsIap : public Iap {
    LAMPLIT_OBJECT(AdsIap, (Iap))

public:
    explicit AdsIap(Project::Data::AdsData row) : row(std::move(row)) {}
    const Project::Data::AdsData row;
    const Project::Data::IapSqlData& dbData() const override { return row; }
    AdsType adsType() const { return AdsType(row.adsType); }

    bool CanPay() const override;
    std::string OnTryGetReward(Answer callback, const Pin<IapResult>& result, bool skipConsume) override;

private:
    void OnStateChanged(SDK::E_AdCallBackState state);
};

class Currency : public Iap {
    LAMPLIT_OBJECT(Currency, (Iap))

public:
    explicit Currency(Project::Data::IapData row) : row(std::move(row)) {}
    const Project::Data::IapData row;
    const Project::Data::IapSqlData& dbData() const override { return row; }
    const std::string& sku() const { return row.sku; }
    std::string price() const { return _price.empty() ? "￥" + row.showPrice : _price; }

    bool CanPay() const override;
    std::string OnTryGetReward(Answer callback, const Pin<IapResult>& result, bool skipConsume) override;

    // Begins a payment, whose reply goes to OnCallBack; false when none began. Absent without a shop to pay
    // in: then nothing is shown that would be paid for. With --developer the phone's stand-in takes payments.
    static inline std::function<bool(const std::string& sku)> startPayment;
    // {"isPurchase": true, "sku": "…", "plantOrder": "…"}
    void OnCallBack(const std::string& reply);

    std::string _price;  // as the shop told it
};
