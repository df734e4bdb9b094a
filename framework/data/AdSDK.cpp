#include "framework/data/AdSDK.h"

#include <stdexcept>

#include "framework/core/values/Culture.h"
#include "framework/data/phone/PhoneObject.h"

namespace SDK {

void AdSDKBase::ShowInterstitialAd(const std::string&, CallBack intersCallBack) {
    if (intersCallBack) InterstitialAdCallBack = std::move(intersCallBack);
}
void AdSDKBase::ShowRewardVideoAd(const std::string&, CallBack rewardedCallBack) {
    if (rewardedCallBack) RewardVideoAdCallBack = std::move(rewardedCallBack);
}

// Calls a copy: the callback may begin the next advertisement.
static void Tell(AdSDKBase::CallBack callback, const std::string& state) {
    auto number = Culture::Integer(state);
    if (!number) throw std::invalid_argument("an advertisement's state is a number");
    if (callback) callback(E_AdCallBackState(*number));
}
void AdSDKBase::OnInterstitialAdCallBackState(const std::string& state) {
    Tell(InterstitialAdCallBack, state);
}
void AdSDKBase::OnRewardVideoAdCallBackState(const std::string& state) {
    Tell(RewardVideoAdCallBack, state);
}

void AdSDKAndroid::InitAdSDK() {
    jo = &PhoneObject::Instance("vostrane.sdk.ad.AdManager");
}
bool AdSDKAndroid::InterstitialAdIsReady() {
    return jo->Call("InterstitialAdIsReady").As<bool>();
}
void AdSDKAndroid::ShowInterstitialAd(const std::string& adPosition, CallBack intersCallBack) {
    AdSDKBase::ShowInterstitialAd(adPosition, std::move(intersCallBack));
    jo->Call("ShowInterstitialAd", {adPosition});
}
bool AdSDKAndroid::RewardVideoAdIsReady() {
    return jo->Call("RewardVideoAdIsReady").As<bool>();
}
void AdSDKAndroid::ShowRewardVideoAd(const std::string& adPosition, CallBack rewardedCallBack) {
    AdSDKBase::ShowRewardVideoAd(adPosition, std::move(rewardedCallBack));
    jo->Call("ShowRewardVideoAd", {adPosition});
}

}  // namespace SDK
