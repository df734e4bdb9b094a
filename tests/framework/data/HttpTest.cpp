/*
 * Runs the HTTP client against a small server inside the test process and checks the request sent,
 * the text handed to the callback and the lines logged. A test sets server.answer first, then
 * passes its request to Wait, which lets a thread serve while frames advance the client. Callbacks
 * report through done and answer, so done has to be reset before a second request.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "GameServer.h"
#include "engine/object/Json.h"
#include "engine/object/Log.h"
#include "engine/time/Time.h"
#include "framework/core/time/DateTime.h"
#include "framework/core/waits/Async.h"
#include "framework/data/NetWorkHttp.h"

using namespace Module;

class Http : public testing::Test {
protected:
    Http() { Log::Quiet(true); }
    ~Http() override { Log::Quiet(false); }
    // Frames pass while the server answers beside them.
    void Wait(const HttpHandle& request) {
        std::atomic<bool> over = false;
        std::thread serving([&] {
            while (!over && !server.Serve(50)) {
            }
        });
        // Needs both the finished request and the callback. The limit of 10'000 frames keeps a
        // lost answer from hanging the test.
        for (int i = 0; i < 10'000 && !(request->isDone() && done); i++) {
            Time::Advance(0.02f);
            Async::Update();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // Has to come before join, since the serving thread loops until it sees this.
        over = true;
        serving.join();
    }
    NetWorkHttp::CallBack Take() {
        return [this](const std::string& text) { done = true, answer = text; };
    }

    GameServer server;
    std::vector<std::string> lines;
    // Declared after lines, so it is destroyed before the vector it writes to.
    LogListener listener{[this](auto, auto& line) { lines.push_back(line); }};
    std::string answer;
    bool done = false;
};

TEST(HttpArguments, AreEscapedAndKeepTheirFirstValue) {
    HttpArgs args = {{"a", 1}, {"b", "x y&灯"}, {"none", nullptr}, {"yes", true}};
    // A name that is already there keeps its value, so the address below has a=1.
    args.AddArgs("a", 2);
    EXPECT_EQ(NetWorkHttp::CombineGetUrl("http://host/path", args),
              "http://host/path?a=1&b=x%20y%26%E7%81%AF&none=&yes=True");
    EXPECT_EQ(NetWorkHttp::CombineGetUrl("http://host/path", {}), "http://host/path");
    // As JSON, true is written in lower case, unlike in an address.
    for (auto& [value, text] :
         std::vector<std::pair<Value, std::string>>{{true, "true"},
                                                    {5, "5"},
                                                    {nullptr, ""},
                                                    {0.5f, "0.5"},
                                                    {DateTime(2025, 3, 7, 21, 5, 1), "3/7/2025 9:05:01 PM"},
                                                    {Json{{"a", 1}}, "{\"a\":1}"}})
        EXPECT_EQ(NetWorkHttp::GetJson(value), text);
}

TEST_F(Http, AsksAndHandsOnTheAnswer) {
    server.answer = [](const GameServer::Request& request) {
        std::string text = request.method + " " + request.path + " " + request.authorization;
        for (auto& [name, value] : request.fields) text += " " + name + "=" + value;
        return text;
    };
    // The line break is taken out of the header value, so it stays one header and does not become
    // two.
    Wait(NetWorkHttp::Instance().Get(server.url() + "what", {{"name", "a=b&c"}}, Take(), 5,
                                     {{"Authorization", "Bearer x\r\nEvil: 1"}}));
    EXPECT_EQ(answer, "GET /5/game/what Bearer xEvil: 1 name=a=b&c");
    EXPECT_EQ(lines, std::vector<std::string>{"Get" + server.url() + "what?name=a%3Db%26c  Http状态码200"});
    done = false;
    lines.clear();
    Wait(NetWorkHttp::Instance().Post(server.url() + "form", {{"yes", true}, {"text", "两 个"}}, Take(), 5));
    // No authorization was sent, which leaves two spaces. Unlike Get, a successful Post logs
    // nothing.
    EXPECT_EQ(answer, "POST /5/game/form  text=两 个 yes=true");
    EXPECT_TRUE(lines.empty());
}

TEST_F(Http, WithoutAnAnswerTheTextIsEmpty) {
    // The temporary server is gone after this statement, so its address no longer answers.
    std::string nobody;
    { nobody = GameServer().url(); }
    Wait(NetWorkHttp::Instance().Post(nobody, {}, Take(), 5));
    EXPECT_TRUE(done);
    EXPECT_EQ(answer, "");
    ASSERT_EQ(lines.size(), 1u);
    // Only the beginning is compared, as the error code after it may differ between systems.
    EXPECT_TRUE(lines[0].starts_with("Post" + nobody + "  Http状态码0,错误码")) << lines[0];
}

TEST_F(Http, HalfAnAnswerIsNone) {
    // 17 << 20 is 17 MiB. The callback must get an empty text, not the part that had arrived.
    server.answer = [](auto&) { return std::string(17 << 20, 'x'); };  // more than is taken
    Wait(NetWorkHttp::Instance().Get(server.url(), {}, Take(), 5));
    EXPECT_TRUE(done);
    EXPECT_EQ(answer.size(), 0u);
}

TEST_F(Http, AFailingCallbackDoesNotTellTheAnswer) {
    server.answer = [](auto&) { return "{\"token\": \"secret\"}"; };
    Wait(NetWorkHttp::Instance().Post(
        server.url(), {},
        [this](const std::string&) {
            // Set before the throw, or Wait would run through all its frames.
            done = true;
            throw std::runtime_error("why");
        },
        5));
    ASSERT_EQ(lines.size(), 1u);
    // The exception stays inside the client, which logs its message but leaves out the answer's
    // text.
    EXPECT_NE(lines[0].find("回调出现错误:why"), std::string::npos);
    EXPECT_EQ(lines[0].find("secret"), std::string::npos);
}
