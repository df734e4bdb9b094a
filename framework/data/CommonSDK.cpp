#include "framework/data/CommonSDK.h"

#include <stdexcept>

#include "engine/object/Describe.h"
#include "framework/core/values/Culture.h"
#include "framework/data/phone/PhoneObject.h"

namespace SDK {

void CommonSDKBase::OpenInput(const std::string&, std::function<void(const std::string&)> onValueChange,
                              std::function<void(bool)> onKeybordShowChange) {
    InputValueChangeCallBack = std::move(onValueChange);
    InputShowChangeCallBack = std::move(onKeybordShowChange);
}

void CommonSDKBase::OnInputValueChangeCallBack(const std::string& value) {
    if (auto callback = InputValueChangeCallBack) callback(value);
}

void CommonSDKBase::OnInputShowChangeCallBack(const std::string& strIsShow) {
    auto text = Culture::Trimmed(strIsShow);
    bool shown = EqualIgnoringCase(text, "True");
    if (!shown && !EqualIgnoringCase(text, "False"))
        throw std::invalid_argument("the keyboard is there, True or False");
    if (auto callback = InputShowChangeCallBack) callback(shown);
}

void CommonSDKAndroid::InitCommonSDK() {
    jo = &PhoneObject::Instance("vostrane.sdk.common.CommonManager");
}
void CommonSDKAndroid::HideSplash() {
    PhoneObject::Instance(GetPageageName() + ".SplashActivity").Call("HideSplash");
}
void CommonSDKAndroid::Review() {
    jo->Call("Review");
}
void CommonSDKAndroid::OpenWebPage(const std::string& url) {
    jo->Call("OpenWebPage", {url});
}
void CommonSDKAndroid::CopyData(const std::string& state) {
    jo->Call("CopyData", {state});
}
void CommonSDKAndroid::ExitGame() {
    jo->Call("ExitGame");
}
bool CommonSDKAndroid::IsNetwork() {
    return jo->Call("IsNetwork").As<bool>();
}
bool CommonSDKAndroid::IsSDKLog() {
    return jo->Call("IsSDKLog").As<bool>();
}
float CommonSDKAndroid::GetTemp() {
    return jo->Call("StartBroadCast").As<float>();
}
std::string CommonSDKAndroid::GetPageageName() {
    return jo->Call("GetPackageName").As<std::string>();
}

void CommonSDKAndroid::OpenInput(const std::string& text,
                                 std::function<void(const std::string&)> onValueChange,
                                 std::function<void(bool)> onKeybordShowChange) {
    CommonSDKBase::OpenInput(text, std::move(onValueChange), std::move(onKeybordShowChange));
    PhoneObject::Instance("currentActivity").Call("OpenInput", {text});
}

}  // namespace SDK
