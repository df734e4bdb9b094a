#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/object/Json.h"
#include "framework/core/run/Singleton.h"

namespace Service {
using Engine::Json;

inline constexpr const char* KEY_ERROR = "Error";
inline constexpr const char* KEY_Result = "Result";
inline constexpr const char* ErrNetworkFailed = "1";  // the network's failure, not the server's

using JsonCallBack = std::function<void(const Json&)>;

// One service on the server's side: its topics lie below its name.
class ServiceBase {
public:
    explicit ServiceBase(std::string name) : ServiceName(std::move(name)) {}

    const std::string ServiceName;
    std::map<std::string, float> TopicRetryTime;  // by full topic, in seconds; otherwise 10

    std::string GetTopic(const std::string& topic) const { return ServiceName + "/" + topic; }
    void StartTopic(const std::string& topic, JsonCallBack callBack) {
        StartTopic(topic, std::string(), std::move(callBack));
    }
    void StartTopic(const std::string& topic, const Json& param, JsonCallBack callBack);
    void StartTopic(const std::string& topic, const std::string& param, JsonCallBack callBack);
    void SubTopic(const std::string& topic, std::function<bool(const Json&)> cb);  // true: no more

    static Json AddCommonParam(Json param);
};

template <class T>
class Service : public ServiceBase, public Module::Singleton<T> {
public:
    using ServiceBase::ServiceBase;
};

}  // namespace Service
