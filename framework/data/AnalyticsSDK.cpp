#include "framework/data/AnalyticsSDK.h"

#include "framework/data/phone/PhoneObject.h"

namespace SDK {

void AnalyticsSDKAndroid::InitAnalyticsSDK() {
    jo = &PhoneObject::Instance("vostrane.sdk.analytics.AnalyticsManager");
}

void AnalyticsSDKAndroid::OnEvent(const std::string& eventId, E_AnalyticsType analyticsType) {
    jo->Call("OnEvent", {eventId, EnumName(analyticsType)});
}
void AnalyticsSDKAndroid::OnEvent(const std::string& eventId, const std::string& attributesId,
                                  E_AnalyticsType analyticsType) {
    jo->Call("OnEvent", {eventId, attributesId, EnumName(analyticsType)});
}
void AnalyticsSDKAndroid::OnTrackUserSetOnceEvent(const std::string& jsonStr, E_AnalyticsType analyticsType) {
    jo->Call("OnTrackUserSetOnceEvent", {jsonStr, EnumName(analyticsType)});
}
void AnalyticsSDKAndroid::OnTrackUserSetEvent(const std::string& jsonStr, E_AnalyticsType analyticsType) {
    jo->Call("OnTrackUserSetEvent", {jsonStr, EnumName(analyticsType)});
}
void AnalyticsSDKAndroid::OnTrackUserAdd(const std::string& jsonStr, E_AnalyticsType analyticsType) {
    jo->Call("OnTrackUserAdd", {jsonStr, EnumName(analyticsType)});
}

}  // namespace SDK
