#include "framework/data/AntiAddictionSDK.h"

#include "framework/data/SDKLog.h"
#include "framework/data/phone/PhoneObject.h"

namespace SDK {

void AntiAddictionSDKBase::OnVerifiedStateCallBackState(const std::string& state) {
    Log::Received("AntiaddictionSDKBase  OnVerifiedStateCallBackState  --- state = ", state);
    if (auto callback = VerifiedStateCallBack) callback(state);
}

void AntiAddictionSDKAndroid::InitAntiAddictionSDK() {
    jo = &PhoneObject::Instance("vostrane.sdk.antiaddiction.AntiAddictionManager");
}
void AntiAddictionSDKAndroid::ShowRealNameDialog(CallBack verifiedState) {
    AntiAddictionSDKBase::ShowRealNameDialog(std::move(verifiedState));
    jo->Call("ShowRealNameDialog");
}
void AntiAddictionSDKAndroid::LoginOut() {
    jo->Call("LoginOut");
}
bool AntiAddictionSDKAndroid::IsRegistered() {
    return jo->Call("IsRegistered").As<bool>();
}
int AntiAddictionSDKAndroid::GetUserType() {
    return jo->Call("GetUserType").As<int>();
}

}  // namespace SDK
