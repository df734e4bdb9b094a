/*
 * Sends the game's requests through a real mosquitto process and checks what comes back to the
 * callers. The fixture starts the broker as a child and connects a second client that plays the
 * remote service: it hears every topic, records each question and publishes the prepared answer on
 * the same topic. A test sets the answer, or how many questions to leave unanswered, before it
 * asks. That service client only runs inside Wait, which also moves the game's clock, so nothing
 * is answered between two waits.
 */
#include <fcntl.h>
#include <gtest/gtest.h>
#include <mosquitto.h>
#include <netinet/in.h>
#include <signal.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "../../TestFolder.h"
#include "../data/Saver.h"
#include "engine/object/World.h"
#include "engine/platform/Network.h"
#include "game/broker/BrantelClient.h"
#include "game/broker/ConfigService.h"
#include "game/broker/Platform.h"
#include "game/broker/RedeemService.h"

using Brantel::BrantelClient;

// A real broker on a free port, and the game's services behind it.
class Broker : public testing::Test {
protected:
    Broker() : run(folder) {
        Log::Quiet(true);
        PretendNetwork(true);
        port = FreePort();
        auto settings = folder / "broker.conf";
        std::ofstream(settings) << "listener " << port << " 127.0.0.1\nallow_anonymous true\n";
        process = fork();
        if (process == 0) {
            dup2(open("/dev/null", O_WRONLY), STDERR_FILENO);
            // execl returns only if it failed; _exit then ends the child without running the test
            // program's own cleanup a second time.
            execl("/usr/sbin/mosquitto", "mosquitto", "-c", settings.c_str(), nullptr);
            _exit(1);
        }
        mosquitto_lib_init();
        service = mosquitto_new(nullptr, true, this);
        // The library takes a plain function, so the lambda captures nothing and gets the fixture
        // through the pointer given to mosquitto_new. The payload's length is passed along because
        // nothing promises a closing zero.
        mosquitto_message_callback_set(service, [](mosquitto*, void* self, const mosquitto_message* message) {
            static_cast<Broker*>(self)->Answer(
                message->topic,
                std::string(static_cast<char*>(message->payload), size_t(message->payloadlen)));
        });
        // The broker needs a moment before it listens: up to 200 tries, 10 ms apart, give it about
        // two seconds. Zero means connected.
        int reached = 1;
        for (int i = 0; i < 200 && reached; i++) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            reached = mosquitto_connect(service, "127.0.0.1", port, 60);
        }
        EXPECT_EQ(reached, 0);
        mosquitto_subscribe(service, nullptr, "#", 2);

        SDK::Platform::Instance().Init(nullptr);
        auto& client = BrantelClient::Instance();
        client.brokerAddress = "127.0.0.1";
        client.brokerPort = port;
        client.connectionDelay = 0;
        client.isEncrypted = false;
        client.subscribesItself = true;
    }
    ~Broker() override {
        World::Clear();
        Async::Clear();
        mosquitto_destroy(service);
        // Only a real child is signalled: kill with 0 would hit the test's own process group, and
        // with -1 nearly every process. The wait collects the ended child.
        if (process > 0) kill(process, SIGTERM), waitpid(process, nullptr, 0);
        Log::Quiet(false);
    }
    // Port 0 in the zeroed address lets the system pick a free one, which getsockname then reads.
    // Closing the probe frees it for the broker.
    static int FreePort() {
        int probe = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        bind(probe, reinterpret_cast<sockaddr*>(&address), size);
        getsockname(probe, reinterpret_cast<sockaddr*>(&address), &size);
        close(probe);
        return ntohs(address.sin_port);
    }
    void Answer(const std::string& topic, const std::string& text) {
        // The parse doesn't throw: text that isn't JSON gives a discarded value, which contains no
        // "game" and is ignored as well.
        Json question = Json::parse(text, nullptr, false);
        if (!question.contains("game")) return;  // its own answer
        asked.emplace_back(topic, question);
        // Counted after the question is recorded, so tests see unanswered ones too. With silent at
        // 1 the first question gets nothing and the second is answered.
        if (silent-- > 0) return;
        mosquitto_publish(service, nullptr, topic.c_str(), int(answer.size()), answer.data(), 2, false);
    }
    // The game's clock isn't quicker than a broker on a busy machine, or requests would be sent again.
    template <class Until>
    bool Wait(Until until) {
        // At most 20,000 rounds of 1 ms, so 20 seconds of game time. The condition is tested
        // before each round and once more at the end, so it must not change anything itself.
        for (int i = 0; i < 20'000 && !until(); i++) {
            Time::Advance(0.001f);
            Async::Update();
            if (auto client = World::FindComponent<BrantelClient>()) client->OnFrame();
            if (mosquitto_loop(service, 1, 1))  // its connection is lost: it doesn't wait
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return until();
    }

    const TestFolder folder;
    GameRun run;
    std::string log, answer;
    // Declared after log, which it writes to, so it is gone before log is destroyed.
    LogListener listener{[this](auto, auto& line) { log += line + "\n"; }};
    std::vector<std::pair<std::string, Json>> asked;
    mosquitto* service = nullptr;
    pid_t process = 0;
    int port = 0, silent = 0;
};

TEST_F(Broker, AnswersRequestsAndIsLeftWhenNothingWaits) {
    answer = R"({"Error": "", "Result": {"result": 3, "context": ""}})";
    std::string failed, context;
    Service::RedeemService::Instance().Redeem({{"code", "LANTERN8"}}, nullptr,
                                              [&](const std::string& text) { failed = text; });
    ASSERT_TRUE(Wait([&] { return !failed.empty(); })) << log;
    EXPECT_EQ(failed, "3");
    EXPECT_EQ(asked.at(0).first, "RedeemCodeNimbra2/HD_Redeem/0");
    EXPECT_EQ(asked[0].second["game"], 103);
    EXPECT_EQ(asked[0].second["user_id"].get<std::string>().size(), 32u);
    EXPECT_NE(asked[0].second["user_id"], PlayerInfo::pid());  // which deciphers everything saved
    EXPECT_EQ(log.find(PlayerInfo::pid()), log.npos);
    // With no request left the client hangs up by itself, so the next one has to connect anew.
    EXPECT_TRUE(Wait(
        [&] { return !BrantelClient::Instance().IsConnected() && log.find("Disconnected.") != log.npos; }));

    // param is JSON inside a JSON string; the callback receives it already parsed.
    answer = R"({"Error": "", "Result": {"open": true, "param": "{\"a\": 1}"}})";
    int open = 0;
    auto cb = [&](bool isOpen, const Json& param) { open += isOpen && param["a"] == 1; };
    Service::ConfigService::Instance().GetConfig(Service::E_ConfigType::RedeemEnable, cb, [] { FAIL(); });
    ASSERT_TRUE(Wait([&] { return open == 1; })) << log;
    Service::ConfigService::Instance().GetConfig(Service::E_ConfigType::RedeemEnable, cb, nullptr);
    // No Wait lies between the call and this check, and asked stays at one redeem and one config
    // question, so the second answer came without asking the broker.
    EXPECT_EQ(open, 2);  // at once
    EXPECT_EQ(asked.size(), 2u);
}

TEST_F(Broker, ALostRequestIsSentAgain) {
    silent = 1;
    answer = R"({"Error": "", "Result": {"result": 0, "context": "gift"}})";
    std::string context;
    Service::RedeemService::Instance().Redeem(
        {}, [&](const std::string& text) { context = text; }, nullptr);
    ASSERT_TRUE(Wait([&] { return asked.size() == 1; })) << log;
    // One jump in place of 11,000 rounds of Wait makes the unanswered request due for sending
    // again.
    Time::Advance(11);
    ASSERT_TRUE(Wait([&] { return !context.empty(); })) << log;
    EXPECT_EQ(context, "gift");
    ASSERT_EQ(asked.size(), 2u);
    EXPECT_EQ(asked[0].first, asked[1].first);
}

TEST_F(Broker, ALostConnectionAnswersEveryRequest) {
    // More than the test will ever ask, so both requests are still open when the broker dies.
    silent = 100;
    int answered = 0;
    auto count = [&](const std::string& text) { answered += text == "1"; };
    Service::RedeemService::Instance().Redeem({}, nullptr, count);
    Service::RedeemService::Instance().Redeem({}, nullptr, count);
    ASSERT_TRUE(Wait([&] { return asked.size() == 2; })) << log;
    kill(process, SIGKILL);
    // Set to 0 so that the destructor doesn't signal or wait for a process that is already
    // collected.
    waitpid(std::exchange(process, 0), nullptr, 0);
    EXPECT_TRUE(Wait([&] { return answered == 2; })) << log;
    // With no broker left, a new request must fail with "1" too and not stay open.
    Service::RedeemService::Instance().Redeem({}, nullptr, count);
    EXPECT_TRUE(Wait([&] { return answered == 3; })) << log;
}
