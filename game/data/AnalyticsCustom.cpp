/*
 * Reports facts about the player's history to the analytics bridge, each as a JSON object with one
 * field. Flags and a time in LocalFileMgr link the calls: OnWatchAD stores when an advertisement
 * was watched, and GameSart sends that time at a later start. OnStart ties OnWatchAD to the
 * AdsWatch event.
 */
#include "game/data/AnalyticsCustom.h"

#include <cstdio>

#include "engine/object/Json.h"
#include "framework/core/events/EventCenter.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/data/SDKManager.h"

using namespace Module;

static std::string Now() {
    DateTime now = TimeHelper::now();
    char text[40];
    std::snprintf(text, sizeof text, "%04d-%02d-%02d %02d:%02d:%02d", now.year(), now.month(), now.day(),
                  now.hour(), now.minute(), now.second());
    return text;
}

using Send = void (SDK::AnalyticsSDKBase::*)(const std::string&, E_AnalyticsType);
// The member pointer picks the kind of report, so one function serves all three. Tell(add,
// "cum_ad_times", 1) sends {"cum_ad_times":1}. Without a bridge nothing is sent.
static void Tell(Send send, const char* name, const Json& value) {
    if (auto& bridge = SDK::SDKManager::GetInstance().MyAnalyticsSDK)
        (bridge.get()->*send)(Json{{name, value}}.dump(), E_AnalyticsType::QxDataAgent);
}
static constexpr Send once = &SDK::AnalyticsSDKBase::OnTrackUserSetOnceEvent,
                      set = &SDK::AnalyticsSDKBase::OnTrackUserSetEvent,
                      add = &SDK::AnalyticsSDKBase::OnTrackUserAdd;

void AnalyticsCustom::OnStart() {
    EventCenter::Register(Events::AdsWatch, {this, &AnalyticsCustom::OnWatchAD});
}
void AnalyticsCustom::GameSart() {
    if (!LocalFileMgr::ContainKey(firstStart)) Tell(once, "first_start_time", Now());
    if (LocalFileMgr::ContainKey(lastAdTime)) Tell(set, "last_ad_time", LocalFileMgr::GetString(lastAdTime));
    Tell(set, "last_start_time", Now());
    // Has to follow the check above, which looks only for the key: set earlier, it would keep
    // first_start_time from being sent.
    LocalFileMgr::SetBool(firstStart, true);
}

void AnalyticsCustom::OnWatchAD() {
    if (!LocalFileMgr::ContainKey(firstAdTime)) {
        Tell(once, "first_ad_time", Now());
        LocalFileMgr::SetBool(firstAdTime, true);
    }
    LocalFileMgr::SetString(lastAdTime, Now());
    Tell(add, "cum_ad_times", 1);
}
