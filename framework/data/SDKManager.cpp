#include "framework/data/SDKManager.h"

#include "framework/core/objects/ExtendObjects.h"
#include "framework/data/SDKLog.h"
#include "framework/data/UACommunication.h"

namespace SDK {

bool Log::isLog() {
    static bool wanted =
        !SDKManager::GetInstance().MyCommonSDK || SDKManager::GetInstance().MyCommonSDK->IsSDKLog();
    return wanted;
}
void Log::D(const std::string& param) {
    if (isLog()) Engine::Log::Info("SDK: ", param);
}
void Log::Received(const std::string& label, const std::string& content) {
    D(label + "(" + std::to_string(content.size()) + " bytes)");
}

SDKManager& SDKManager::GetInstance() {
    static SDKManager manager;
    return manager;
}

void SDKManager::InitALLSDK() {
    Engine::Log::Info("SDKMgr SDK InitALLSDK");
    auto found = World::Find("UACommunication");
    SceneObject& receiver = found ? *found : SceneObject::Create("UACommunication");
    using Module::ExtendUtil::AddOrGetComponent;
    AddOrGetComponent<AdUACommunication>(receiver);
    AddOrGetComponent<IAPUACommunication>(receiver);
    AddOrGetComponent<InputUACommunication>(receiver);
    AddOrGetComponent<AntiAddictionUACommunication>(receiver);
    World::Keep(receiver);  // answers come long after the start scene is gone

    MyAdSDK = std::make_unique<AdSDKAndroid>();
    MyIAPSDK = std::make_unique<IAPSDKAndroid>();
    MyAnalyticsSDK = std::make_unique<AnalyticsSDKAndroid>();
    MyCommonSDK = std::make_unique<CommonSDKAndroid>();
    MyAntiAddictionSDK = std::make_unique<AntiAddictionSDKAndroid>();
    MyCommonSDK->InitCommonSDK();
    MyAdSDK->InitAdSDK();
    MyIAPSDK->InitIAPSDK();
    MyAnalyticsSDK->InitAnalyticsSDK();
    MyAntiAddictionSDK->InitAntiAddictionSDK();
}

}  // namespace SDK
