/*
 * Links purchase requests with the answers that arrive later as text. A request stores its
 * callback in the slot of its operation, and the matching message from the phone calls whatever
 * that slot holds. The base class does no more than this bookkeeping; the Android class adds the
 * call to the phone and needs InitIAPSDK before any request.
 */
#pragma once

#include <functional>
#include <string>

#include "engine/object/Describe.h"

namespace SDK {

// The Android class sends these by name, so renaming one changes what the phone receives.
LAMPLIT_DEFINE_ENUM(E_SkuType, inapp, subs)

// Purchases. Each operation keeps one callback; a call without one keeps the one before.
class IAPSDKBase {
public:
    using CallBack = std::function<void(const std::string&)>;
    virtual ~IAPSDKBase() = default;

    virtual void InitIAPSDK() {}
    virtual void QueryGoodsDetailsAsync(E_SkuType skuType, CallBack goodsDetailsAction) {
        Keep(goodsDetails, goodsDetailsAction);
    }
    virtual void Purchase(const std::string& sku, E_SkuType skuType, CallBack purchaseAction) {
        Keep(purchase, purchaseAction);
    }
    virtual void QueryPurchasesInAppAsync(CallBack rueryInappAction) {
        Keep(purchasesInApp, rueryInappAction);
    }
    virtual void QueryPurchasesSubsAsync(CallBack ruerySubsAction) { Keep(purchasesSubs, ruerySubsAction); }
    virtual void ConsumeOrder(const std::string& sku, CallBack consumeAction) {
        Keep(consumeOrder, consumeAction);
    }

    // Messages from the phone.
    void OnGoodsDetailsCallBack(const std::string& text) { Tell(goodsDetails, text); }
    void OnPurchaseCallBack(const std::string& text) { Tell(purchase, text); }
    void OnQueryPurchasesInAppCallBack(const std::string& text) { Tell(purchasesInApp, text); }
    void OnQueryPurchasesSubsCallBack(const std::string& text) { Tell(purchasesSubs, text); }
    void OnConsumeOrderCallBack(const std::string& text) { Tell(consumeOrder, text); }

private:
    // Moves out of the caller's own parameter, which is not used afterwards.
    static void Keep(CallBack& kept, CallBack& given) {
        if (given) kept = std::move(given);
    }
    // Takes a copy, so a callback may start the same operation again and replace the kept one
    // while it is still running. The slot is not emptied: a second message calls the same callback
    // again.
    static void Tell(CallBack callback, const std::string& text) {
        if (callback) callback(text);
    }

    CallBack goodsDetails, purchase, purchasesInApp, purchasesSubs, consumeOrder;
};

class IAPSDKAndroid : public IAPSDKBase {
public:
    void InitIAPSDK() override;
    void QueryGoodsDetailsAsync(E_SkuType skuType, CallBack goodsDetailsAction) override;
    void Purchase(const std::string& sku, E_SkuType skuType, CallBack purchaseAction) override;
    void QueryPurchasesInAppAsync(CallBack rueryInappAction) override;
    void QueryPurchasesSubsAsync(CallBack ruerySubsAction) override;
    void ConsumeOrder(const std::string& sku, CallBack consumeAction) override;

private:
    // Not owned; null until InitIAPSDK.
    class PhoneObject* jo = nullptr;
};

}  // namespace SDK
