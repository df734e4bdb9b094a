/*
 * Plays the phone's services on this machine by registering objects whose methods the game calls
 * by name. A call returns at once; where an answer is due, a coroutine waits and then sends it
 * through SendPhoneMessage, as the real phone would. How things end is taken from the settings in
 * Phone. Paid orders are kept in the local store until they are told or consumed, so they outlast
 * the run.
 */
#include "framework/data/phone/Phone.h"

#include <map>

#include "engine/input/Input.h"
#include "engine/loop/Stage.h"
#include "engine/object/Json.h"
#include "engine/object/Utf8.h"
#include "engine/platform/Device.h"
#include "engine/time/Method.h"
#include "engine/time/Time.h"
#include "framework/core/waits/Async.h"
#include "framework/data/AdSDK.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/data/SaveThread.h"
#include "framework/data/phone/PhoneObject.h"

namespace SDK {

// An advertisement reports each state when it comes to it, in seconds since it was asked for.
struct AdMoment {
    float at;
    E_AdCallBackState state;
};
using enum E_AdCallBackState;
// Times count from the request, not from the state before, and have to rise. Each way to end needs
// an entry, even an empty one, since the lookup throws without it.
static const std::map<Advertisement, std::vector<AdMoment>> moments = {
    {Advertisement::Watched,
     {{0.1f, CallShow}, {0.3f, Start}, {0.4f, Display}, {2, Completed}, {2.1f, Rewarded}, {2.2f, Close}}},
    {Advertisement::ClosedEarly, {{0.1f, CallShow}, {0.3f, Start}, {0.4f, Display}, {1.5f, Close}}},
    {Advertisement::Failed, {{0.1f, CallShow}, {0.4f, DisplayFailed}}},
    {Advertisement::Silent, {}}};

// The message is taken by value because the coroutine goes on after its caller has returned. The
// ending is looked up once, so changing the setting doesn't affect an advertisement already
// running.
static Method ShowAdvertisement(std::string message) {
    float now = 0;
    for (auto& moment : moments.at(Phone::advertisement)) {
        // Only the difference is waited for: with moments at 0.1, 0.3 and 0.4 the waits are 0.1,
        // 0.2 and 0.1.
        co_await Async::WaitforSecondsRealTime(moment.at - now);
        now = moment.at;
        SendPhoneMessage(message, std::to_string(int(moment.state)));
    }
}

// The text is settled when this is called and only its delivery is late.
static Method Answer(std::string message, std::string text, float seconds) {
    co_await Async::WaitforSecondsRealTime(seconds);
    SendPhoneMessage(message, text);
}

// The phone's keyboard, which is this machine's: letters arrive until Enter or Escape.
static Method Write(std::string text) {
    static int writing = 0;  // only the latest one listens
    // A second call raises writing to 2, so the first, whose number is 1, leaves its loop.
    int mine = ++writing;
    Input::Listen(true);
    SendPhoneMessage("InputShowChangeCallBack", "True");
    while (mine == writing && !Input::wentDown("Return") && !Input::wentDown("Escape")) {
        // Lets the game go on between two looks at the keyboard.
        co_await Async::WaitforSecondsRealTime(0);
        std::string typed = Input::typedText();
        bool shorter = Input::wentDown("Backspace") && !text.empty();
        // Cuts at the start of the last character, not by one byte: "aé" has three bytes and keeps
        // one.
        if (shorter) text.resize(Utf8::Before(text, text.size()));
        text += typed;
        // Sent only after a change, and with the whole text. Backspace is applied before the new
        // letters.
        if (shorter || !typed.empty()) SendPhoneMessage("InputValueChangeCallBack", text);
    }
    // The keyboard now belongs to a later call; switching it off or reporting it hidden here would
    // end that one's input.
    if (mine != writing) co_return;
    Input::Listen(false);
    SendPhoneMessage("InputShowChangeCallBack", "False");
}

static Value Nothing(const Args&) {
    return {};
}
static Value Yes(const Args&) {
    return true;
}

static void AddAdvertisements() {
    // Gives a method that starts the coroutine and returns an empty value without waiting. The
    // message is kept as a pointer, so it has to be a literal.
    auto show = [](const char* message) {
        return [message](const Args&) { return ShowAdvertisement(message), Value(); };
    };
    PhoneObject::Add("vostrane.sdk.ad.AdManager",
                     {{
                         {"InterstitialAdIsReady", Yes},
                         {"RewardVideoAdIsReady", Yes},
                         {"ShowInterstitialAd", show("InterstitialAdCallBackState")},
                         {"ShowRewardVideoAd", show("RewardVideoAdCallBackState")},
                     }});
}

// What is asked now and answered by a message, a little later.
template <class Text>
static auto Later(const char* message, Text text) {
    // The text is worked out during the call, only the message comes half a second later. An order
    // to be consumed is thus closed at once.
    return [message, text](const Args& arguments) {
        Answer(message, text(arguments), 0.5f);
        return Value();
    };
}

// What was paid and never heard of, by its product, which can't be bought again meanwhile. A shop remembers
// it, whatever becomes of the game.
static Json OpenOrders() {
    // Parsing without exceptions gives a discarded value for missing or broken text, which is no
    // object and so counts as no open orders.
    Json orders = Json::parse(LocalFileMgr::GetString("OpenOrders"), nullptr, false);
    return orders.is_object() ? orders : Json::object();
}
// Holds one order for each product; Pay refuses a product that has one, so none is overwritten.
static void OpenOrder(const std::string& sku, const std::string& order) {
    Json orders = OpenOrders();
    orders[sku] = order;
    LocalFileMgr::SetString("OpenOrders", orders.dump());
    // Not left to a later save: the money is spent, and without this entry nothing could tell the
    // game of it.
    SaveThread::Finish();
}
static bool CloseOrder(const std::string& sku) {
    Json orders = OpenOrders();
    // Erasing returns how many entries went, so 0 means that nothing was open and the store is
    // left as it is.
    if (!orders.erase(sku)) return false;
    LocalFileMgr::SetString("OpenOrders", orders.dump());
    return true;
}

// Buys one product. An open order for it means refusal, whatever the setting says. That is decided
// before the wait, so the setting can change meanwhile without effect.
static Method Pay(std::string sku) {
    Payment ends = OpenOrders().contains(sku) ? Payment::Refused : Phone::payment;
    co_await Async::WaitforSecondsRealTime(ends == Payment::Failed ? 0.4f : 2);
    // The clock's count tells one order from the next.
    std::string order = "order-" + std::to_string(Time::WallClock::now().time_since_epoch().count());
    bool isPaid = ends == Payment::Paid;
    // The order is stored before the game hears of it. Should the game end in between,
    // TellOpenOrders still finds it at the next query. A silent payment stops after this step and
    // leaves it open.
    if (isPaid || ends == Payment::Silent) OpenOrder(sku, order);
    if (ends == Payment::Silent) co_return;
    SendPhoneMessage("PurchaseCallBack",
                     Json{{"isPurchase", isPaid}, {"sku", sku}, {"plantOrder", order}}.dump());
    // The message has been handled by the time the call above returns, so the order no longer has
    // to be remembered.
    if (isPaid) CloseOrder(sku);
}

// Sends texts such as order-5|lamp. The orders are read after the wait, so one opened meanwhile is
// included. The loop runs over its own copy, which stays whole if the game consumes an order while
// handling a message.
static Method TellOpenOrders() {
    co_await Async::WaitforSecondsRealTime(0.5f);
    Json orders = OpenOrders();
    for (auto& [sku, order] : orders.items())
        SendPhoneMessage("QueryPurchasesInAppCallBack", order.get<std::string>() + "|" + sku);
}

// No money changes hands here, and nothing has a price of its own.
static void AddShop() {
    // An empty text still answers the question, so whoever waits for the message gets one.
    auto none = [](const Args&) { return std::string(); };
    // Returns the product only if its order was open; consuming it a second time gives an empty
    // text.
    auto close = [](const Args& arguments) {
        auto sku = arguments.at(0).ToString();
        return CloseOrder(sku) ? sku : "";
    };
    PhoneObject::Add(
        "vostrane.sdk.iap.IAPManager",
        {{
            {"QueryGoodsDetailsAsync", Later("QueryGoodsDetailsCallBack", none)},
            {"Purchase", [](const Args& arguments) { return Pay(arguments.at(0).ToString()), Value(); }},
            {"QueryPurchasesInAppAsync", [](const Args&) { return TellOpenOrders(), Value(); }},
            {"QueryPurchasesSubsAsync", Later("QueryPurchasesSubsCallBack", none)},
            {"ConsumeOrder", Later("ConsumeOrderCallBack", close)},
        }});
}

// Events are accepted and dropped. The methods must be there all the same, because calling an
// unknown name throws.
static void AddAnalytics() {
    PhoneObject::Add("vostrane.sdk.analytics.AnalyticsManager", {{
                                                                    {"OnEvent", Nothing},
                                                                    {"OnTrackUserSetOnceEvent", Nothing},
                                                                    {"OnTrackUserSetEvent", Nothing},
                                                                    {"OnTrackUserAdd", Nothing},
                                                                }});
}

static void AddCommonServices() {
    auto openPage = [](const Args& arguments) { return Device::OpenAddress(arguments.at(0).ToString()); };
    PhoneObject::Add("vostrane.sdk.common.CommonManager",
                     {{
                         {"Review", Nothing},
                         {"OpenWebPage", openPage},
                         {"CopyData", Nothing},
                         {"ExitGame", [](const Args&) { return Stage::Quit(), Value(); }},
                         {"IsNetwork", [](const Args&) { return Device::isNetworkReachable(); }},
                         {"IsSDKLog", Yes},
                         {"StartBroadCast", [](const Args&) { return 0.0f; }},
                         {"GetPackageName", [](const Args&) { return Device::applicationIdentifier(); }},
                     }});
    // The class name begins with the application's own identifier, so it is put together at run
    // time.
    PhoneObject::Add(Device::applicationIdentifier() + std::string(".SplashActivity"),
                     {{{"HideSplash", Nothing}}});
    // Returns at once; what is written arrives by messages.
    auto write = [](const Args& arguments) { return Write(arguments.at(0).ToString()), Value(); };
    PhoneObject::Add("currentActivity", {{{"OpenInput", write}}});
}

// The settings are read at each call, so a change shows at the next question. The dialog's verdict
// is fixed when it is asked for and arrives half a second later.
static void AddRealNameCheck() {
    auto verdict = [](const Args&) { return std::string(Phone::isVerified ? "0" : "1"); };
    PhoneObject::Add("vostrane.sdk.antiaddiction.AntiAddictionManager",
                     {{
                         {"ShowRealNameDialog", Later("AntiAddictionVerifiedCallBackState", verdict)},
                         {"LoginOut", Nothing},
                         {"IsRegistered", [](const Args&) { return Phone::isRegistered; }},
                         {"GetUserType", [](const Args&) { return Phone::userType; }},
                     }});
}

// Runs when an object is first asked for and none is registered. Running it again would replace
// the objects under the same names.
void Phone::Open() {
    AddAdvertisements();
    AddShop();
    AddAnalytics();
    AddCommonServices();
    AddRealNameCheck();
}

}  // namespace SDK
