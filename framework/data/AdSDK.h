#pragma once

#include <functional>
#include <string>

#include "engine/object/Describe.h"

namespace SDK {

enum class E_AdCallBackState {
    LoadFailed,
    LoadSuccess,
    CallShow,
    Start,
    Display,
    DisplayFailed,
    Click,
    Completed,
    Rewarded,
    Close
};

// Advertisements. A call without a callback keeps the one before.
class AdSDKBase {
public:
    using CallBack = std::function<void(E_AdCallBackState)>;
    virtual ~AdSDKBase() = default;

    virtual void InitAdSDK() {}
    virtual bool InterstitialAdIsReady() { return true; }
    virtual void ShowInterstitialAd(const std::string& adPosition, CallBack intersCallBack);
    virtual bool RewardVideoAdIsReady() { return true; }
    virtual void ShowRewardVideoAd(const std::string& adPosition, CallBack rewardedCallBack);

    // Messages from the phone: the state's number as a text. Raises std::invalid_argument for anything else.
    void OnInterstitialAdCallBackState(const std::string& state);
    void OnRewardVideoAdCallBackState(const std::string& state);

private:
    CallBack InterstitialAdCallBack, RewardVideoAdCallBack;
};

class AdSDKAndroid : public AdSDKBase {
public:
    void InitAdSDK() override;
    bool InterstitialAdIsReady() override;
    void ShowInterstitialAd(const std::string& adPosition, CallBack intersCallBack) override;
    bool RewardVideoAdIsReady() override;
    void ShowRewardVideoAd(const std::string& adPosition, CallBack rewardedCallBack) override;

private:
    class PhoneObject* jo = nullptr;
};

}  // namespace SDK
