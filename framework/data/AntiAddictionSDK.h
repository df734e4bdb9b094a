#pragma once

#include <functional>
#include <string>

namespace SDK {

// The real-name check and the play-time rules for minors.
class AntiAddictionSDKBase {
public:
    using CallBack = std::function<void(const std::string&)>;
    virtual ~AntiAddictionSDKBase() = default;

    virtual void InitAntiAddictionSDK() {}
    virtual void ShowRealNameDialog(CallBack verifiedState) {
        if (verifiedState) VerifiedStateCallBack = std::move(verifiedState);
    }
    virtual void LoginOut() {}
    virtual bool IsRegistered() { return true; }
    virtual int GetUserType() { return 0; }
    virtual int GetLastTimeUserType() { return 0; }
    virtual bool CanPay(int money) { return false; }
    virtual void Pay(int money) {}
    virtual int MaxAmount() { return 0; }
    virtual int SignleAmount() { return 0; }
    virtual int LeftAmount() { return 0; }
    virtual int MaxTime() { return 0; }
    virtual int LeftTime() { return 0; }

    void OnVerifiedStateCallBackState(const std::string& state);  // message from the phone; "0": verified

private:
    CallBack VerifiedStateCallBack;
};

class AntiAddictionSDKAndroid : public AntiAddictionSDKBase {
public:
    void InitAntiAddictionSDK() override;
    void ShowRealNameDialog(CallBack verifiedState) override;
    void LoginOut() override;
    bool IsRegistered() override;
    int GetUserType() override;

private:
    class PhoneObject* jo = nullptr;
};

}  // namespace SDK
