#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace SDK {

// The phone's small services.
class CommonSDKBase {
public:
    virtual ~CommonSDKBase() = default;
    virtual void InitCommonSDK() {}
    virtual void HideSplash() {}
    virtual void Review() {}
    virtual void OpenWebPage(const std::string& url) {}
    virtual void CopyData(const std::string& state) {}
    virtual void ExitGame() {}
    virtual bool IsNetwork() { return true; }
    virtual bool IsSDKLog() { return true; }
    virtual void Vibrate(int64_t milliseconds) {}
    virtual float GetTemp() { return 0; }
    virtual std::string GetPageageName() { return ""; }
    // The phone's keyboard: tells each new text, and whether the keyboard is there.
    virtual void OpenInput(const std::string& text, std::function<void(const std::string&)> onValueChange,
                           std::function<void(bool)> onKeybordShowChange);

    // Messages from the phone. The second is "True" or "False"; std::invalid_argument is raised for anything
    // else.
    void OnInputValueChangeCallBack(const std::string& value);
    void OnInputShowChangeCallBack(const std::string& strIsShow);

private:
    std::function<void(const std::string&)> InputValueChangeCallBack;
    std::function<void(bool)> InputShowChangeCallBack;
};

class CommonSDKAndroid : public CommonSDKBase {
public:
    void InitCommonSDK() override;
    void HideSplash() override;
    void Review() override;
    void OpenWebPage(const std::string& url) override;
    void CopyData(const std::string& state) override;
    void ExitGame() override;
    bool IsNetwork() override;
    bool IsSDKLog() override;
    float GetTemp() override;
    std::string GetPageageName() override;
    void OpenInput(const std::string& text, std::function<void(const std::string&)> onValueChange,
                   std::function<void(bool)> onKeybordShowChange) override;

private:
    class PhoneObject* jo = nullptr;
};

}  // namespace SDK
