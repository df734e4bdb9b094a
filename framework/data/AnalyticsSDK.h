#pragma once

#include <string>

#include "framework/core/settings/Config.h"

namespace SDK {
using Module::E_AnalyticsType;

// Events and properties of the player, sent to one of the providers.
class AnalyticsSDKBase {
public:
    virtual ~AnalyticsSDKBase() = default;
    virtual void InitAnalyticsSDK() {}
    virtual void OnEvent(const std::string& eventId, E_AnalyticsType analyticsType) {}
    virtual void OnEvent(const std::string& eventId, const std::string& attributesId,
                         E_AnalyticsType analyticsType) {}
    virtual void OnTrackUserSetOnceEvent(const std::string& jsonStr, E_AnalyticsType analyticsType) {}
    virtual void OnTrackUserSetEvent(const std::string& jsonStr, E_AnalyticsType analyticsType) {}
    virtual void OnTrackUserAdd(const std::string& jsonStr, E_AnalyticsType analyticsType) {}
};

class AnalyticsSDKAndroid : public AnalyticsSDKBase {
public:
    void InitAnalyticsSDK() override;
    void OnEvent(const std::string& eventId, E_AnalyticsType analyticsType) override;
    void OnEvent(const std::string& eventId, const std::string& attributesId,
                 E_AnalyticsType analyticsType) override;
    void OnTrackUserSetOnceEvent(const std::string& jsonStr, E_AnalyticsType analyticsType) override;
    void OnTrackUserSetEvent(const std::string& jsonStr, E_AnalyticsType analyticsType) override;
    void OnTrackUserAdd(const std::string& jsonStr, E_AnalyticsType analyticsType) override;

private:
    class PhoneObject* jo = nullptr;
};

}  // namespace SDK
