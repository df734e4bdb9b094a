/*
 * Carries the purchase operations over to the phone. The base class keeps the callback, then the
 * order goes to the phone's object by method name; answers arrive through the base class's own
 * callback methods.
 */
#include "framework/data/IAPSDK.h"

#include "framework/data/phone/PhoneObject.h"

namespace SDK {

void IAPSDKAndroid::InitIAPSDK() {
    // The other methods call through this pointer, which is null before, so this has to run first.
    jo = &PhoneObject::Instance("vostrane.sdk.iap.IAPManager");
}

void IAPSDKAndroid::QueryGoodsDetailsAsync(E_SkuType skuType, CallBack goodsDetailsAction) {
    // Kept before the call goes out, so that an answer coming at once finds its callback.
    IAPSDKBase::QueryGoodsDetailsAsync(skuType, std::move(goodsDetailsAction));
    jo->Call("QueryGoodsDetailsAsync", {EnumName(skuType)});
}
void IAPSDKAndroid::Purchase(const std::string& sku, E_SkuType skuType, CallBack purchaseAction) {
    IAPSDKBase::Purchase(sku, skuType, std::move(purchaseAction));
    jo->Call("Purchase", {sku, EnumName(skuType)});
}
void IAPSDKAndroid::QueryPurchasesInAppAsync(CallBack rueryInappAction) {
    IAPSDKBase::QueryPurchasesInAppAsync(std::move(rueryInappAction));
    jo->Call("QueryPurchasesInAppAsync");
}
void IAPSDKAndroid::QueryPurchasesSubsAsync(CallBack ruerySubsAction) {
    IAPSDKBase::QueryPurchasesSubsAsync(std::move(ruerySubsAction));
    jo->Call("QueryPurchasesSubsAsync");
}
void IAPSDKAndroid::ConsumeOrder(const std::string& sku, CallBack consumeAction) {
    IAPSDKBase::ConsumeOrder(sku, std::move(consumeAction));
    jo->Call("ConsumeOrder", {sku});
}

}  // namespace SDK
