/*
 * Keeps requests and listeners in two maps and carries them over one MQTT connection through
 * mosquitto. Public and SubscribeTopics enter them and ask for a connection where there is none,
 * which DoConnect makes over several frames. From then on OnFrame does the work in a fixed order:
 * read the network, hand out what came, notice a loss, send what is due, and disconnect when both
 * maps are empty. When a connection fails, is lost or is ended by Disconnect, EndAll answers
 * whatever still waits with an error.
 */
#include "game/broker/BrantelClient.h"

#include <mosquitto.h>

#include <atomic>
#include <random>
#include <thread>

#include "BuildSettings.h"
#include "engine/object/World.h"
#include "engine/platform/Device.h"
#include "engine/time/Time.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/waits/Async.h"
#include "game/broker/Platform.h"

namespace Brantel {
using Module::Async;
using Module::GameDebug;

// Only reaching the broker happens on a thread of its own; afterwards the frames drive the connection.
struct BrantelClient::Connection {
    // Destroyed with the Connection, which the client, the coroutine and the connecting thread
    // share; the last to let go ends it.
    mosquitto* handle = nullptr;
    std::atomic<bool> reached = false;  // or failed to
    // Written by the thread before reached is set, so it may be read only once reached is true.
    int result = MOSQ_ERR_SUCCESS;
    // Both change only while a frame runs the loop; accepted stays true after a loss, which is how
    // OnFrame tells a lost connection from an attempt that failed.
    bool accepted = false, lost = false;
    std::vector<std::pair<std::string, std::string>> messages;

    Connection() {
        [[maybe_unused]] static int ready = mosquitto_lib_init();
        std::string identifier;
        // MQTT 3.1 allows an identifier 23 characters at most.
        for (int i = 0; i < 23; i++) identifier += "0123456789abcdef"[std::random_device()() % 16];
        // A clean session: the broker remembers no subscriptions from before, so OnConnected has
        // to make them again where the client subscribes itself.
        handle = mosquitto_new(identifier.c_str(), true, this);
        if (!handle) return;
        mosquitto_int_option(handle, MOSQ_OPT_PROTOCOL_VERSION, MQTT_PROTOCOL_V31);
        mosquitto_connect_callback_set(handle, [](mosquitto*, void* self, int code) {
            static_cast<Connection*>(self)->accepted = code == 0;
            static_cast<Connection*>(self)->lost = code != 0;
        });
        mosquitto_message_callback_set(handle, [](mosquitto*, void* self, const mosquitto_message* message) {
            GameDebug::Log("OnMqttMessageReceived [topic:", message->topic, "]");
            static_cast<Connection*>(self)->messages.emplace_back(
                message->topic,
                std::string(static_cast<const char*>(message->payload), size_t(message->payloadlen)));
        });
    }
    ~Connection() { mosquitto_destroy(handle); }

    void Update() {
        // Until the thread is done with the handle, the loop must leave it alone.
        if (!reached || lost) return;
        if (mosquitto_loop(handle, 0, 1) != MOSQ_ERR_SUCCESS) lost = true;
    }
};

BrantelClient& BrantelClient::Instance() {
    if (!instance) {
        auto& object = SceneObject::Create("BrantelClient");
        World::Keep(object);
        instance = object.AddComponent<BrantelClient>();
    }
    return *instance;
}

void BrantelClient::OnCreated() {
    if (instance && instance != Ref<BrantelClient>(this))
        World::Destroy(sceneObject());
    else
        instance = this;
}

bool BrantelClient::IsConnected() const {
    return client && client->accepted && !client->lost && !mIsConnecting;
}

void BrantelClient::Connect() {
    if (!Device::isNetworkReachable()) return OnConnectionFailed("No Net");
    if (mIsConnecting) return;
    mIsConnecting = true;
    if (!client || !client->accepted)
        DoConnect();
    else
        mIsConnecting = false;
}

Method BrantelClient::DoConnect() {
    GameDebug::LogWarn("DoConnect");
    // Requests that come in this pause, half a second by default, go out over the same connection.
    co_await Async::WaitforSecondsRealTime(float(connectionDelay) / 1000, this);
    co_await Async::WaitForEndOfFrame(this);
    if (brokerAddress.empty()) {
        brokerAddress = SDK::Platform::Instance().Server_Ip;
        brokerPort = std::atoi(SDK::Platform::Instance().Server_Port.c_str());
        mqttUserName = BuildSettings::brokerUser;
        mqttPassword = BuildSettings::brokerPassword;
    }
    GameDebug::Log("brokerAddress: ", brokerAddress, ":", brokerPort);
    auto connection = std::make_shared<Connection>();
    bool ready = connection->handle;
    if (ready && isEncrypted)
        ready = mosquitto_tls_set(connection->handle, nullptr, "/etc/ssl/certs", nullptr, nullptr, nullptr) ==
                MOSQ_ERR_SUCCESS;
    if (ready && !mqttUserName.empty())
        ready = mosquitto_username_pw_set(connection->handle, mqttUserName.c_str(), mqttPassword.c_str()) ==
                MOSQ_ERR_SUCCESS;
    if (!ready) {
        GameDebug::LogError("CONNECTION FAILED! the client cannot be made");
        OnConnectionFailed("the client cannot be made");
        co_return;
    }
    client = connection;
    OnConnecting();
    // mosquitto_connect blocks, hence the thread. It holds its own share of the connection, so the
    // handle outlives an attempt that was given up or closed meanwhile.
    std::thread([connection, address = brokerAddress, port = brokerPort] {
        connection->result = mosquitto_connect(connection->handle, address.c_str(), port, 60);
        connection->reached = true;
    }).detach();
    // Counted from here, after the pause: 30000 gives 30 seconds, which a slowed game time doesn't
    // stretch.
    double latest = Time::unscaledSinceStart() + timeoutOnConnection / 1000.0;
    // Named: g++ 12 destroys what a lambda written into a co_await holds once too often.
    std::function<bool()> decided = [connection, latest] {
        bool failed = connection->reached && connection->result != MOSQ_ERR_SUCCESS;
        return connection->accepted || connection->lost || failed || Time::unscaledSinceStart() > latest;
    };
    co_await Async::WaitUntil(decided, this);
    if (client != connection) co_return;  // closed meanwhile
    if (!connection->accepted) {
        std::string why = connection->reached && connection->result ? mosquitto_strerror(connection->result)
                                                                    : "CONNECTION FAILED!";
        // Gone before the failure is told, so that an answer that asks anew finds the way free for
        // another attempt.
        client = nullptr;
        GameDebug::LogError("Failed to connect to ", brokerAddress, ":", brokerPort, ":\n", why);
        OnConnectionFailed(why);
        co_return;
    }
    OnConnected();
    co_await Async::WaitforSeconds(0.2f, this);
    mIsConnecting = false;
}

void BrantelClient::Public(const std::string& topicId, const std::string& data, Answer cb, float retryTime,
                           bool) {
    GameDebug::Log(topicId, "][retry=", retryTime, "]");
    // The number keeps two requests on one topic apart: the first becomes topic/0, the next
    // topic/1, and the answer is found by that same full topic. PublicTopics does the sending, in
    // a later frame.
    mTopics[topicId + "/" + std::to_string(MsgId())] = {data, std::move(cb), false, retryTime, 0};
    if (!IsConnected()) Connect();
}

void BrantelClient::PublicTopics() {
    if (!IsConnected()) return;
    double now = Time::unscaledSinceStart();
    for (auto& [topic, info] : mTopics) {
        // Sent at 100 with a retry of 10, it goes out again in the first frame after 110.
        if (info.IsSend && info.timeResend >= now) continue;
        if (!info.IsSend && subscribesItself) mosquitto_subscribe(client->handle, nullptr, topic.c_str(), 2);
        info.IsSend = true;
        info.timeResend = now + info.timeRetry;
        GameDebug::Log("publish ", topic);
        mosquitto_publish(client->handle, nullptr, topic.c_str(), int(info.Data.size()), info.Data.data(), 2,
                          false);
    }
}

void BrantelClient::SubscribeTopics(const std::string& topic, Listener cb) {
    auto& listeners = mSubTopics[topic];
    if (std::find(listeners.begin(), listeners.end(), cb) != listeners.end())
        return GameDebug::LogError("Already Sub Topic[", topic, "]");
    listeners.push_back(std::move(cb));
    if (!IsConnected())
        Connect();
    else if (subscribesItself)
        mosquitto_subscribe(client->handle, nullptr, topic.c_str(), 2);
}

void BrantelClient::OnFrame() {
    if (client) {
        client->Update();
        // The list is taken out first, as an answer may close the connection while this runs. What
        // came before a loss is still delivered, ahead of the errors below.
        for (auto& [topic, message] : std::exchange(client->messages, {}))
            Guarded("broker message", [&] { DecodeMessage(topic, message); });
    }
    // An attempt that was never accepted is left to DoConnect, which reports it itself.
    if (client && client->accepted && client->lost) {
        GameDebug::LogError("OnMqttConnectionClosed:", client->accepted, "=", client->lost);
        client = nullptr;
        mIsConnecting = false;
        OnConnectionLost();
    }
    PublicTopics();
    if (IsConnected() && mTopics.empty() && mSubTopics.empty()) {
        GameDebug::Log("no topic is left");
        Disconnect();
    }
}

void BrantelClient::DecodeMessage(const std::string& topic, const std::string& message) {
    GameDebug::Log("Message DecodeMessage on topic: ", topic, ": ", message.size(), " bytes");
    if (auto found = mTopics.find(topic); found != mTopics.end()) {
        if (subscribesItself && message == found->second.Data)
            return;  // an ordinary broker sends the question back, too
        Answer answer = std::move(found->second.CB);
        // Off the map before the answer runs: a second copy finds no request, and the answer may
        // start new ones.
        mTopics.erase(found);
        if (answer) answer(message);
    }
    auto found = mSubTopics.find(topic);
    if (found == mSubTopics.end()) return;
    // A copy, since a listener may subscribe or end others while the loop runs.
    for (auto& listener : std::vector(found->second)) {
        bool enough = false;
        listener(message, enough);
        if (enough) std::erase(mSubTopics[topic], listener);
    }
    // An emptied topic has to go, or OnFrame would hold the connection open for nobody.
    if (mSubTopics[topic].empty()) mSubTopics.erase(topic);
}

void BrantelClient::EndAll(const std::string& reply) {
    // Emptied first, so that requests made from within these answers stay waiting instead of being
    // ended at once.
    for (auto& [topic, info] : std::exchange(mTopics, {}))
        if (info.CB) Guarded("broker answer", [&] { info.CB(reply); });
    bool enough = true;
    for (auto& [topic, listeners] : std::exchange(mSubTopics, {}))
        for (auto& listener : listeners)
            Guarded("broker listener", [&] { listener(R"({"Error": "1"})", enough); });
}

void BrantelClient::OnConnecting() {
    GameDebug::Log("Connecting to broker on ", brokerAddress, ":", brokerPort, "...\n");
}

void BrantelClient::OnConnected() {
    GameDebug::LogWarn("Connected to ", brokerAddress, ":", brokerPort, "...\n");
    if (subscribesItself)
        for (auto& [topic, listeners] : mSubTopics)
            mosquitto_subscribe(client->handle, nullptr, topic.c_str(), 2);
    ConnectionSucceeded();
}

void BrantelClient::OnConnectionFailed(const std::string&) {
    GameDebug::LogWarn("Connection failed.");
    mIsConnecting = false;
    ConnectionFailed();
    EndAll(R"({"Error": "1", "result":{"msg":"1"}})");
}

void BrantelClient::OnDisconnected() {
    GameDebug::Log("Disconnected.");
    EndAll(R"({"Error": "1"})");
}

void BrantelClient::OnConnectionLost() {
    GameDebug::LogWarn("CONNECTION LOST!");
    EndAll(R"({"Error": "1"})");
}

void BrantelClient::Disconnect() {
    if (!client) return;
    CloseConnection();
    OnDisconnected();
}

// Answers nobody; the maps stay as they are. Disconnect is the way that also ends the waiting.
void BrantelClient::CloseConnection() {
    // An accepted connection is past its thread; before that the handle may still be in use there.
    if (client && client->accepted) {
        mosquitto_disconnect(client->handle);
        mosquitto_loop(client->handle, 0, 1);
    }
    client = nullptr;
    mIsConnecting = false;
}

}  // namespace Brantel
