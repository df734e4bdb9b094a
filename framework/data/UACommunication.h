/*
 * Declares the four receivers of messages that come by name. SendPhoneMessage goes through the
 * components of the scene object and calls the first one whose description holds the name, with a
 * single text. An operation's name must therefore match the sender's spelling and be unique among
 * these classes.
 */
#pragma once

#include "engine/object/Component.h"

// What the phone's messages reach: components of the scene object "UACommunication", with one operation for
// each.
namespace SDK {
using namespace Engine;

class AdUACommunication : public Component {
    // The names listed here are what the lookup goes by; a new message needs its method in this
    // list as well as below.
    LAMPLIT_OBJECT(AdUACommunication, (Component), InterstitialAdCallBackState, RewardVideoAdCallBackState)

public:
    void InterstitialAdCallBackState(const std::string& adState);
    void RewardVideoAdCallBackState(const std::string& adState);
};

class IAPUACommunication : public Component {
    LAMPLIT_OBJECT(IAPUACommunication, (Component), QueryGoodsDetailsCallBack, PurchaseCallBack,
                   QueryPurchasesInAppCallBack, QueryPurchasesSubsCallBack, ConsumeOrderCallBack)

public:
    void QueryGoodsDetailsCallBack(const std::string& detials);
    // Answers a purchase, bought or not; a silent payment brings no call.
    void PurchaseCallBack(const std::string& purchaseResult);
    // Comes once for each open order, so not at all when there is none.
    void QueryPurchasesInAppCallBack(const std::string& result);
    void QueryPurchasesSubsCallBack(const std::string& result);
    void ConsumeOrderCallBack(const std::string& result);
};

class InputUACommunication : public Component {
    LAMPLIT_OBJECT(InputUACommunication, (Component), InputShowChangeCallBack, InputValueChangeCallBack)

public:
    // Frames the value messages: "True" when writing starts, "False" when it ends.
    void InputShowChangeCallBack(const std::string& isShow);
    void InputValueChangeCallBack(const std::string& value);
};

class AntiAddictionUACommunication : public Component {
    LAMPLIT_OBJECT(AntiAddictionUACommunication, (Component), AntiAddictionVerifiedCallBackState)

public:
    void AntiAddictionVerifiedCallBackState(const std::string& state);
};

}  // namespace SDK
