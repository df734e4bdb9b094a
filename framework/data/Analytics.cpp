#include "framework/data/Analytics.h"

#include "framework/core/loading/AssetLoad.h"
#include "framework/core/waits/Voter.h"
#include "framework/data/Channel.h"
#include "framework/data/SDKManager.h"

namespace Module {

std::string Analytics::GetOutPutPath(ChannelType channel) {
    return ConstKey::GetChannelConfig(channel) + "/" + ConstKey::GetFolder(AssetFolderType::Analytics) + "/";
}
std::string Analytics::outPutPath() {
    return GetOutPutPath(Channel::channel());
}

static void ReadTable(const AssetHandle& handle) {
    auto asset = handle->Result<TextAsset>();
    if (!asset) return;
    Reader reader(handle->address);
    AnalyticsPlantform table;
    Json json = Json::parse(asset->text, nullptr, false);
    if (json.is_discarded()) return reader.Fault("no JSON");
    ReadValue(reader, json, table);
    Analytics::plantForms.push_back(std::move(table));
}

void Analytics::Init(Pin<AsyncLoadProcess> process) {
    process->Reset();
    std::vector<E_AnalyticsType> providers;
    for (auto& entry : Config::globleConfig().analystic)
        if (entry.channel == Channel::channel()) {
            providers = entry.analystic;
            break;
        }
    auto voter = New<Voter>(int(providers.size()), [process] { process->SetComplete(); });
    for (auto provider : providers)
        AssetLoad::PreloadAsset(outPutPath() + EnumName(provider) + ".json",
                                [voter](const AssetHandle& handle) {
                                    ReadTable(handle);
                                    voter->Add();
                                });
}

void Analytics::SendEvent(int type, const std::string& targetId, int missionId) {
    for (auto& table : plantForms) {
        for (auto& info : table.info) {
            if (!info.MatchSuccess(type, missionId, targetId)) continue;
            if (auto& bridge = SDK::SDKManager::GetInstance().MyAnalyticsSDK)
                bridge->OnEvent(info.eventID, table.type);
            if (info.maxSendCount > 0) info.maxSendCount--;
            break;
        }
    }
}

}  // namespace Module
