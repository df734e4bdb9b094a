/*
 * Turns the replies about gift codes into plain callbacks. Whether they are on comes through
 * ConfigService and its cache; the redeeming itself is a request of its own.
 */
#include "game/broker/RedeemService.h"

#include "framework/core/run/GameDebug.h"
#include "game/broker/ConfigService.h"
#include "game/data/ServerReply.h"

namespace Service {

void RedeemService::IsRedeemEnable(std::function<void(bool)> cb) {
    // Read when called: after a failure the caller gets the last known value, true at the start.
    auto tell = [this, cb] {
        if (cb) cb(CanShowCDK);
    };
    ConfigService::Instance().GetConfig(
        E_ConfigType::RedeemEnable,
        [this, tell](bool isOpen, const Json&) {
            CanShowCDK = isOpen;
            tell();
        },
        tell);
}

void RedeemService::Redeem(const Json& param, std::function<void(const std::string&)> OnSuccess,
                           std::function<void(const std::string&)> OnFailed) {
    StartTopic("HD_Redeem", AddCommonParam(param), [OnSuccess, OnFailed](const Json& reply) {
        if (reply.is_null()) return OnFailed("unknow error");
        std::string error = ServerReply::Text(reply, KEY_ERROR);
        if (!error.empty()) return OnFailed(error);
        const Json& result = reply.at(KEY_Result);
        std::string check = ServerReply::Text(result, "result");
        Module::GameDebug::Log("CDK check=", check);
        // "0" is success; with "2" the caller's OnFailed gets "2" itself.
        if (check != "0")
            OnFailed(check);
        else
            OnSuccess(ServerReply::Text(result, "context"));
    });
}

}  // namespace Service
