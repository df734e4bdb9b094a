#pragma once

#include <memory>

#include "framework/data/AdSDK.h"
#include "framework/data/AnalyticsSDK.h"
#include "framework/data/AntiAddictionSDK.h"
#include "framework/data/CommonSDK.h"
#include "framework/data/IAPSDK.h"

namespace SDK {

// The bridges to the phone's services. Absent before InitALLSDK.
class SDKManager {
public:
    static SDKManager& GetInstance();

    // Early in the start-up. Also makes the scene object that receives the phone's messages.
    void InitALLSDK();

    std::unique_ptr<AdSDKBase> MyAdSDK;
    std::unique_ptr<IAPSDKBase> MyIAPSDK;
    std::unique_ptr<AnalyticsSDKBase> MyAnalyticsSDK;
    std::unique_ptr<CommonSDKBase> MyCommonSDK;
    std::unique_ptr<AntiAddictionSDKBase> MyAntiAddictionSDK;
};

}  // namespace SDK
