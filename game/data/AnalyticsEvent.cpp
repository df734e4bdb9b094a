#include "game/data/AnalyticsEvent.h"

#include "framework/core/EndOfRun.h"
#include "framework/data/Channel.h"
#include "framework/data/SDKManager.h"

using namespace Module;

void AnalyticsAsset::TrySend(E_AnalyticsType channel, AnalyticsType type, const std::string& targetId,
                             int missionId) const {
    auto& bridge = SDK::SDKManager::GetInstance().MyAnalyticsSDK;
    for (auto& entry : analystic)
        if (bridge && entry.analysticChannel == channel && entry.type == type &&
            entry.missionId == missionId && entry.targetId == targetId)
            bridge->OnEvent(entry.eventID, entry.jsonEvent, channel);
}

void AnalyticsEvent::Init(Pin<AsyncLoadProcess> process) {
    process->Reset();
    std::string address = ConstKey::GetChannelConfig(Channel::channel()) + "/Analystics.asset";
    AssetLoad::LoadAsset<AnalyticsAsset>(address, [process](auto& asset) {
        channelAsset = asset;  // without one, nothing is reported
        EndOfRun::Add([] { channelAsset = nullptr; });
        process->SetComplete();
    });
}

void AnalyticsEvent::SendEvent(AnalyticsType type, const std::string& targetId, bool mission) {
    SendEvent(type, targetId, mission ? currentMission() : 0);
}

void AnalyticsEvent::SendEvent(AnalyticsType type, const std::string& targetId, int missionId) {
    if (channelAsset) channelAsset->TrySend(E_AnalyticsType::QxDataAgent, type, targetId, missionId);
}
