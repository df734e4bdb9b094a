/*
 * Joins JSON requests to BrantelClient, which deals in text only. StartTopic puts the service's
 * name before the topic, sends the parameters as text and turns the reply back into JSON for the
 * callback; SubTopic does the same for messages that come unasked.
 */
#include "game/broker/Service.h"

#include "framework/core/run/GameDebug.h"
#include "game/broker/BrantelClient.h"
#include "game/broker/Platform.h"
#include "game/data/ServerReply.h"

namespace Service {
using Module::GameDebug;

void ServiceBase::StartTopic(const std::string& topic, const Json& param, JsonCallBack callBack) {
    // Null goes out as an empty text, not as the word null.
    StartTopic(topic, param.is_null() ? std::string() : param.dump(), std::move(callBack));
}

void ServiceBase::StartTopic(const std::string& topic, const std::string& param, JsonCallBack callBack) {
    std::string full = GetTopic(topic);
    GameDebug::Log("StartTopic:", full, ":", param.size());
    auto answered = [full, callBack](const std::string& text) {
        GameDebug::Log("Topic [", full, "] ReturnStart[", text.size(), "]");
        try {
            Json reply = ServerReply::Parse(text);
            // Text that isn't JSON never reaches the callback. The catch below also logs what the
            // callback itself throws.
            if (reply.is_discarded()) throw std::runtime_error("no JSON");
            callBack(reply);
        } catch (const std::exception& fault) {
            GameDebug::LogError("Convert Server topic[", full, "] Return Data[", text.size(),
                                "] Error: ", fault.what());
        }
    };
    GameDebug::Log("Start Topic:", full);
    auto retry = TopicRetryTime.find(full);
    // Without a callback the request still waits for its reply and is repeated until then, after
    // 10 seconds unless the full topic has its own time.
    Brantel::BrantelClient::Instance().Public(full, param,
                                              callBack ? answered : Brantel::BrantelClient::Answer(),
                                              retry == TopicRetryTime.end() ? 10 : retry->second, false);
}

void ServiceBase::SubTopic(const std::string& topic, std::function<bool(const Json&)> cb) {
    GameDebug::Log("Service SubTopic:", topic);
    if (!cb) return GameDebug::LogError("Service SubTopic but no Cb");
    Brantel::BrantelClient::Instance().SubscribeTopics(
        GetTopic(topic),
        [cb](const std::string& text, bool& enough) { enough = cb(ServerReply::Parse(text)); });
}

Json ServiceBase::AddCommonParam(Json param) {
    auto& platform = SDK::Platform::Instance();
    // Set after the caller's own values, so these win under the same name.
    param["game"] = platform.GameID;
    param["channel"] = platform.ChannelID;
    param["version"] = platform.Version;
    param["user_id"] = platform.UserID;
    return param;
}

}  // namespace Service
