#include "framework/data/phone/Phone.h"

#include <map>

#include "engine/input/Input.h"
#include "engine/loop/Stage.h"
#include "engine/object/Json.h"
#include "engine/object/Utf8.h"
#include "engine/platform/Device.h"
#include "engine/time/Method.h"
#include "framework/core/Async.h"
#include "framework/data/AdSDK.h"
#include "framework/data/phone/PhoneObject.h"

namespace SDK {

// An advertisement reports each state when it comes to it, in seconds since it was asked for.
struct AdMoment {
    float at;
    E_AdCallBackState state;
};
using enum E_AdCallBackState;
static const std::map<Advertisement, std::vector<AdMoment>> moments = {
    {Advertisement::Watched,
     {{0.1f, CallShow}, {0.3f, Start}, {0.4f, Display}, {2, Completed}, {2.1f, Rewarded}, {2.2f, Close}}},
    {Advertisement::ClosedEarly, {{0.1f, CallShow}, {0.3f, Start}, {0.4f, Display}, {1.5f, Close}}},
    {Advertisement::Failed, {{0.1f, CallShow}, {0.4f, DisplayFailed}}},
    {Advertisement::Silent, {}}};

static Method ShowAdvertisement(std::string message) {
    float now = 0;
    for (auto& moment : moments.at(Phone::advertisement)) {
        co_await Async::WaitforSecondsRealTime(moment.at - now);
        now = moment.at;
        SendPhoneMessage(message, std::to_string(int(moment.state)));
    }
}

static Method Answer(std::string message, std::string text, float seconds) {
    co_await Async::WaitforSecondsRealTime(seconds);
    SendPhoneMessage(message, text);
}

// The phone's keyboard, which is this machine's: letters arrive until Enter or Escape.
static Method Write(std::string text) {
    static int writing = 0;  // only the latest one listens
    int mine = ++writing;
    Input::Listen(true);
    SendPhoneMessage("InputShowChangeCallBack", "True");
    while (mine == writing && !Input::wentDown("Return") && !Input::wentDown("Escape")) {
        co_await Async::WaitforSecondsRealTime(0);
        std::string typed = Input::typedText();
        bool shorter = Input::wentDown("Backspace") && !text.empty();
        if (shorter) text.resize(Utf8::Before(text, text.size()));
        text += typed;
        if (shorter || !typed.empty()) SendPhoneMessage("InputValueChangeCallBack", text);
    }
    if (mine != writing) co_return;
    Input::Listen(false);
    SendPhoneMessage("InputShowChangeCallBack", "False");
}

void Phone::Open() {
    auto nothing = [](const Args&) { return Value(); };
    auto yes = [](const Args&) { return Value(true); };
    auto answer = [](const char* message, auto text) {
        return [message, text](const Args& arguments) {
            Answer(message, text(arguments), 0.5f);
            return Value();
        };
    };

    PhoneObject::Add(
        "vostrane.sdk.ad.AdManager",
        {{
            {"InterstitialAdIsReady", yes},
            {"RewardVideoAdIsReady", yes},
            {"ShowInterstitialAd",
             [](const Args&) { return ShowAdvertisement("InterstitialAdCallBackState"), Value(); }},
            {"ShowRewardVideoAd",
             [](const Args&) { return ShowAdvertisement("RewardVideoAdCallBackState"), Value(); }},
        }});

    // There is no shop here: nothing has a price of its own, nothing was ever bought, and no purchase
    // succeeds.
    auto none = [](const Args&) { return std::string(); };
    auto refused = [](const Args& arguments) {
        return Json{{"isPurchase", false}, {"sku", arguments.at(0).ToString()}}.dump();
    };
    PhoneObject::Add("vostrane.sdk.iap.IAPManager",
                     {{
                         {"QueryGoodsDetailsAsync", answer("QueryGoodsDetailsCallBack", none)},
                         {"Purchase", answer("PurchaseCallBack", refused)},
                         {"QueryPurchasesInAppAsync", answer("QueryPurchasesInAppCallBack", none)},
                         {"QueryPurchasesSubsAsync", answer("QueryPurchasesSubsCallBack", none)},
                         {"ConsumeOrder", answer("ConsumeOrderCallBack", none)},
                     }});

    PhoneObject::Add("vostrane.sdk.analytics.AnalyticsManager", {{
                                                                    {"OnEvent", nothing},
                                                                    {"OnTrackUserSetOnceEvent", nothing},
                                                                    {"OnTrackUserSetEvent", nothing},
                                                                    {"OnTrackUserAdd", nothing},
                                                                }});

    PhoneObject::Add(
        "vostrane.sdk.common.CommonManager",
        {{
            {"Review", nothing},
            {"OpenWebPage",
             [](const Args& arguments) { return Value(Device::OpenAddress(arguments.at(0).ToString())); }},
            {"CopyData", nothing},
            {"ExitGame", [](const Args&) { return Stage::Quit(), Value(); }},
            {"IsNetwork", [](const Args&) { return Value(Device::isNetworkReachable()); }},
            {"IsSDKLog", yes},
            {"StartBroadCast", [](const Args&) { return Value(0.0f); }},
            {"GetPackageName", [](const Args&) { return Value(Device::applicationIdentifier()); }},
        }});
    PhoneObject::Add(Device::applicationIdentifier() + std::string(".SplashActivity"),
                     {{{"HideSplash", nothing}}});
    PhoneObject::Add(
        "currentActivity",
        {{
            {"OpenInput", [](const Args& arguments) { return Write(arguments.at(0).ToString()), Value(); }},
        }});

    PhoneObject::Add(
        "vostrane.sdk.antiaddiction.AntiAddictionManager",
        {{
            {"ShowRealNameDialog", answer("AntiAddictionVerifiedCallBackState",
                                          [](const Args&) { return std::string(isVerified ? "0" : "1"); })},
            {"LoginOut", nothing},
            {"IsRegistered", [](const Args&) { return Value(isRegistered); }},
            {"GetUserType", [](const Args&) { return Value(userType); }},
        }});
}

}  // namespace SDK
