#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/object/Callback.h"
#include "engine/object/Component.h"
#include "engine/time/Method.h"

namespace Brantel {
using namespace Engine;

// Requests over a message broker: each has a topic of its own, on which the answer comes, and is sent again
// until it does. The connection is made when it is needed and ends when nothing waits any more. Every request
// is answered exactly once; when the connection fails, with {"Error": "1"}.
class BrantelClient : public Component {
    LAMPLIT_OBJECT(BrantelClient, (Component), brokerAddress, brokerPort, isEncrypted, connectionDelay,
                   timeoutOnConnection, mqttUserName, mqttPassword, subscribesItself)

public:
    std::string brokerAddress;  // empty: that of the build's settings, with its port and credentials
    int brokerPort = 3563;
    bool isEncrypted = true;    // which also checks the broker's certificate
    int connectionDelay = 500;  // milliseconds
    int timeoutOnConnection = 30000;
    std::string mqttUserName, mqttPassword;
    // The game's broker sends answers to whoever asked. An ordinary one wants to be told the topics.
    bool subscribesItself = false;

    Event<> ConnectionSucceeded, ConnectionFailed;

    // Made at its first use.
    static BrantelClient& Instance();

    using Answer = std::function<void(const std::string& text)>;
    using Listener = Callback<const std::string&, bool&>;  // sets the second to true to hear no more

    bool IsConnected() const;
    virtual void Connect();
    virtual void Disconnect();
    virtual void Public(const std::string& topicId, const std::string& data, Answer cb, float retryTime,
                        bool needConnect);
    virtual void SubscribeTopics(const std::string& topic, Listener cb);
    void CloseConnection();
    int MsgId() { return msgId++; }

    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override { CloseConnection(); }
    void OnApplicationQuit() override { CloseConnection(); }

protected:
    virtual void OnConnecting();
    virtual void OnConnected();
    virtual void OnConnectionFailed(const std::string& errorMessage);
    virtual void OnDisconnected();
    virtual void OnConnectionLost();
    virtual void DecodeMessage(const std::string& topic, const std::string& message);
    virtual void PublicTopics();

private:
    struct Connection;
    struct TopicInfo {
        std::string Data;
        Answer CB;
        bool IsSend = false;
        float timeRetry = 0;
        double timeResend = 0;
    };
    Method DoConnect();
    void EndAll(const std::string& reply);

    static inline Ref<BrantelClient> instance;
    std::shared_ptr<Connection> client;
    bool mIsConnecting = false;
    int msgId = 0;
    std::map<std::string, TopicInfo> mTopics;
    std::map<std::string, std::vector<Listener>> mSubTopics;
};

}  // namespace Brantel
