/*
 * Asks the broker whether an activity is on and what goes with it, keeps the answer by its id, and
 * gives it straight to later callers. An error is not kept, so the next call asks again.
 */
#include "game/broker/ConfigService.h"

#include "framework/core/run/GameDebug.h"
#include "game/data/ServerReply.h"

namespace Service {
using Module::GameDebug;

void ConfigService::GetConfig(E_ConfigType configId, CallBack cb, std::function<void()> cbFail) {
    if (auto known = mConfigs.find(configId); known != mConfigs.end())
        return cb(known->second.IsOpen, known->second.param);
    auto answered = [this, configId, cb, cbFail](const Json& reply) {
        std::string error = ServerReply::Text(reply, KEY_ERROR);
        if (!error.empty()) {
            GameDebug::LogError("ConfigService GetConfig[", int(configId), "] Error:", error);
            if (cbFail) cbFail();
            return;
        }
        const Json& result = reply.at(KEY_Result);
        // Only the text "true" counts as open.
        ConfigClass config{ServerReply::Text(result, "open") == "true",
                           ServerReply::Parse(ServerReply::Text(result, "param"))};
        // Text that isn't JSON becomes null, so the callers get a plain value to look at.
        if (config.param.is_discarded()) config.param = nullptr;
        GameDebug::Log("ConfigService GetConfig[", int(configId), "] Return, isOpen=", config.IsOpen);
        mConfigs[configId] = config;
        cb(config.IsOpen, config.param);
    };
    StartTopic("HD_GetConfig", AddCommonParam({{"activity", int(configId)}}), answered);
}

}  // namespace Service
