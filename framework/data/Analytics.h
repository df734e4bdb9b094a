#pragma once

#include <string>
#include <vector>

#include "framework/core/settings/Config.h"
#include "framework/core/waits/AsyncLoadProcess.h"

namespace Module {

// Which click becomes which event of a provider.
struct AnalyticsInfo {
    LAMPLIT_DESCRIBE(AnalyticsInfo, (), eventID, type, MissionID, targetID, maxSendCount)
    std::string eventID;
    int type = 0, MissionID = 0;
    std::string targetID;
    int maxSendCount = -1;  // left in this run; -1 without limit

    bool MatchSuccess(int type, int missionId, const std::string& targetId) const {
        return (maxSendCount == -1 || maxSendCount > 0) && this->type == type && MissionID == missionId &&
               targetID == targetId;
    }
};

struct AnalyticsPlantform {
    LAMPLIT_DESCRIBE(AnalyticsPlantform, (), type, info)
    E_AnalyticsType type = E_AnalyticsType::GA;
    std::vector<AnalyticsInfo> info;
};

// Clicks of buttons and toggles, as the tables of the build's shop want them told. Without tables nothing is
// sent.
class Analytics {
public:
    // Loads the tables of the providers that the build's configuration names.
    static void Init(Pin<AsyncLoadProcess> process);
    // At most one event for each table.
    static void SendEvent(int type, const std::string& targetId, int missionId);

    static std::string outPutPath();  // where the build's tables lie
    static std::string GetOutPutPath(ChannelType channel);

    static inline std::vector<AnalyticsPlantform> plantForms;
};

}  // namespace Module
