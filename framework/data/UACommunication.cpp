/*
 * Receives the phone's messages and hands each text on, unchanged, to the service of SDKManager
 * that deals with it. SendPhoneMessage picks the method by its name and calls it directly, so the
 * service has finished its handling when the sender goes on. Reading the text is left to the
 * services.
 */
#include "framework/data/UACommunication.h"

#include "framework/data/SDKLog.h"
#include "framework/data/SDKManager.h"

namespace SDK {

// The services are reached through the manager at each message, so they must be set there before
// the phone is asked for anything.
static SDKManager& Bridges() {
    return SDKManager::GetInstance();
}

void AdUACommunication::InterstitialAdCallBackState(const std::string& adState) {
    // The log call comes before the service, so it is made even if the handling throws. The text
    // is the number of an E_AdCallBackState.
    Log::Received("AdUACommunication --- InterstitialAdCallBackState  adState: ", adState);
    Bridges().MyAdSDK->OnInterstitialAdCallBackState(adState);
}
void AdUACommunication::RewardVideoAdCallBackState(const std::string& adState) {
    Log::Received("AdUACommunication --- RewardVideoAdCallBackState  adState: ", adState);
    Bridges().MyAdSDK->OnRewardVideoAdCallBackState(adState);
}

void IAPUACommunication::QueryGoodsDetailsCallBack(const std::string& detials) {
    Log::Received("IAPUACommunication --- QueryGoodsDetailsCallBack  detials = ", detials);
    Bridges().MyIAPSDK->OnGoodsDetailsCallBack(detials);
}
void IAPUACommunication::PurchaseCallBack(const std::string& purchaseResult) {
    // The text is JSON with isPurchase, sku and plantOrder.
    Log::Received("IAPUACommunication --- PurchaseCallBack  purchaseResult = ", purchaseResult);
    Bridges().MyIAPSDK->OnPurchaseCallBack(purchaseResult);
}
void IAPUACommunication::QueryPurchasesInAppCallBack(const std::string& result) {
    // One message tells of one open order, as order|sku.
    Log::Received("IAPUACommunication --- QueryPurchasesInAppCallBack  result = ", result);
    Bridges().MyIAPSDK->OnQueryPurchasesInAppCallBack(result);
}
void IAPUACommunication::QueryPurchasesSubsCallBack(const std::string& result) {
    Log::Received("IAPUACommunication --- QueryPurchasesSubsCallBack  result = ", result);
    Bridges().MyIAPSDK->OnQueryPurchasesSubsCallBack(result);
}
void IAPUACommunication::ConsumeOrderCallBack(const std::string& result) {
    // The text is the sku whose order was closed, or empty if none was open.
    Log::Received("IAPUACommunication --- ConsumeOrderCallBack  result = ", result);
    Bridges().MyIAPSDK->OnConsumeOrderCallBack(result);
}

void InputUACommunication::InputShowChangeCallBack(const std::string& isShow) {
    Log::Received("InputUACommunication --- InputShowChangeCallBack  isShow: ", isShow);
    Bridges().MyCommonSDK->OnInputShowChangeCallBack(isShow);
}
void InputUACommunication::InputValueChangeCallBack(const std::string& value) {
    // The text is the whole content so far, not just the letter that was added.
    Log::Received("InputUACommunication --- InputValueChangeCallBack  value: ", value);
    Bridges().MyCommonSDK->OnInputValueChangeCallBack(value);
}

void AntiAddictionUACommunication::AntiAddictionVerifiedCallBackState(const std::string& state) {
    // The text is "0" for a verified player and "1" for another.
    Log::Received("AntiAddictionVerifiedCallBackState ---- state: ", state);
    Bridges().MyAntiAddictionSDK->OnVerifiedStateCallBackState(state);
}

}  // namespace SDK
