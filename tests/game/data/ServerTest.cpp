/*
 * Runs the game's requests against a small server in the same process and checks logins, codes,
 * retries and odd replies. The test's thread runs the frames that carry the game's side, while
 * Serve answers a given number of requests on a second thread. The fixture records the requests
 * and replaces the screens with functions that count dialogs and note pauses. A test sets answers,
 * starts a request, calls Serve and then looks at what came.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "../../TestFolder.h"
#include "GameServer.h"
#include "Saver.h"
#include "engine/math/Random.h"
#include "engine/platform/Device.h"
#include "engine/platform/Network.h"
#include "game/data/CDKey.h"
#include "game/data/HttpCache.h"
#include "game/data/ServerLogin.h"
#include "game/data/ServerReply.h"

class Server : public testing::Test {
protected:
    Server() : run(folder) {
        Log::Quiet(true);
        HttpCache::Instance().url = server.url();
        PretendNetwork(true);
        // Runs on the serving thread, so asked and answers may be touched by a test only between
        // calls of Serve.
        server.answer = [this](const GameServer::Request& request) {
            asked.push_back(request);
            // The request was just added, so the nth one gets the nth answer and the last answer
            // repeats: with two answers, a third request takes index min(3, 2) - 1 = 1. Without
            // answers the server's usual reply is sent.
            return answers.empty() ? GameServer::Answer(request)
                                   : answers[std::min(asked.size(), answers.size()) - 1];
        };
        HttpCache::screens.canPhysiceback = [this] { return back; };
        HttpCache::screens.setCanPhysiceback = [this](bool value) { back = value; };
        HttpCache::screens.askRetry = [this](std::function<void()> again) { dialogs++, retry = again; };
        // Pauses and errors go into one string, so their order can be checked: "+key(" is a pause
        // followed at once by the error.
        HttpCache::screens.pauseBattle = [this](const std::string& key, bool paused) {
            pauses += (paused ? "+" : "-") + key;
        };
        HttpCache::screens.showNetError = [this](bool shown) { pauses += shown ? "(" : ")"; };
    }
    // The functions in screens hold this and must not outlive the fixture.
    ~Server() override {
        HttpCache::screens = {};
        Log::Quiet(false);
    }
    void Serve(int requests) {
        std::atomic<bool> over = false;  // all came, or one didn't
        std::thread serving([&] {
            while (requests-- && server.Serve(2000)) {
            }
            over = true;
        });
        // Frames go on until the serving thread is done, and for at least 60, since the request
        // and its answer need them to move. The frames after the join deliver what arrived last.
        for (int i = 0; i < 60 || !over; i++) {
            GameRun::Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        serving.join();
        for (int i = 0; i < 30; i++)
            GameRun::Frame(), std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    // There is a first row to return because GameRun inserts one into an empty table.
    PlayerSaveData Account() {
        return DataMgr::Instance().GetSqlService<PlayerSaveData>().tableList().front();
    }

    const TestFolder folder;
    GameRun run;
    GameServer server;
    std::vector<GameServer::Request> asked;
    std::vector<std::string> answers;
    std::string log, pauses;
    // Declared after log, so it stops listening before the string it writes to is destroyed.
    LogListener listener{[this](auto, auto& line) { log += line + "\n"; }};
    std::function<void()> retry;
    int dialogs = 0;
    bool back = true;
};

TEST_F(Server, AVisitorLogsInAndRedeemsACode) {
    bool in = false;
    ServerLogin login;
    login.Login([&] { in = true; });
    Serve(1);
    EXPECT_TRUE(in);
    EXPECT_EQ(Account().playerId, "visitor-1");
    // This number is beyond a signed 32-bit integer, so the column has to be wider.
    EXPECT_EQ(Account().expire, 4102444800);
    EXPECT_EQ(asked[0].authorization, "");
    EXPECT_EQ(asked[0].fields,
              (std::map<std::string, std::string>{{"uid", ""}, {"channel", "1"}, {"type", "visitor"}}));

    std::vector<CDKey::Reward> got;
    // Two rewards arrive but only 20002 is granted, so GetReward returns that one alone.
    CDKey::grant = [](const CDKey::Reward& reward) { return reward.id == 20002; };
    auto take = [&](const CDKey& key) {
        EXPECT_EQ(key.rewards.size(), 2u);
        got = key.GetReward();
    };
    // The blanks are taken out, which leaves the eight characters LANTERN8.
    CDKey::TryGet(" LANT ERN8", take, [](const std::string& why) { FAIL() << why; });
    Serve(1);
    ASSERT_EQ(got.size(), 1u);
    EXPECT_EQ(got[0].count, 100);
    EXPECT_EQ(asked[1].authorization, "Bearer visitor-token");
    EXPECT_EQ(asked[1].fields["playerId"], "visitor-1");
    // Neither the token nor the player's ids may appear in the log.
    for (std::string secret : {std::string("visitor-token"), std::string("visitor-1"), PlayerInfo::pid()})
        EXPECT_EQ(log.find(secret), log.npos) << log;
}

TEST_F(Server, AForgottenTokenIsAskedForOnceMore) {
    answers = {R"({"code": "-1"})"};
    ServerLogin login;
    login.Login([] { FAIL(); });
    Serve(2);
    EXPECT_EQ(asked.size(), 2u);
    // The single answer repeats, so the second try is refused as well. No third request may
    // follow, nor may the login report success.
    EXPECT_FALSE(server.Serve(50));
}

TEST_F(Server, CodesThatCannotBeRightAreNotSent) {
    std::string why;
    auto fail = [&](const std::string& text) { why = text; };
    auto never = [](const CDKey&) { FAIL(); };
    for (std::string code : {"ABC123", "ABCDEFGH123", "ABC-1234", "灯灯灯", ""}) {
        why.clear();
        CDKey::TryGet(code, never, fail);
        // The refusal comes within the call, without a frame or a request. The codes fail by
        // length or by a character: ABC-1234 has eight characters, but one is a dash.
        EXPECT_EQ(why, "match fail") << code;
    }
    for (std::string answer : {R"({"code": 404})", "no JSON", "[]", R"({"code": {}})"}) {
        answers = {answer};
        why = "nothing came";
        CDKey::TryGet("ABCD1234", never, fail);
        Serve(1);
        // The code is well formed here, so the request is sent, and each unusable reply must end
        // in fail and not in silence.
        EXPECT_NE(why, "nothing came") << answer;
    }
}

TEST_F(Server, OneDialogTriesEverythingAgain) {
    answers = {"404 page not found", "", "good", "good"};
    std::string first, second;
    HttpCache::Instance().Post(
        "a", {}, [&](const std::string& text) { first = text; }, false, HttpFlag::None, 30);
    HttpCache::Instance().Get(
        "b", {}, [&](const std::string& text) { second = text; }, HttpFlag::None, 30);
    // An error page and an empty reply both count as failures. The two share one dialog, and the
    // single retry sends both again, which takes the third and fourth answers.
    Serve(2);
    EXPECT_EQ(dialogs, 1);
    EXPECT_FALSE(back);
    EXPECT_EQ(first + second, "");
    retry();
    Serve(2);
    EXPECT_EQ(first + second, "goodgood");
    EXPECT_TRUE(back);
    // The two requests pause under keys that differ only in their first letter, and both have to
    // be released after the retry.
    for (std::string part : {"+waitHttp(", "+WaitHttp(", "-waitHttp)", "-WaitHttp)"})
        EXPECT_NE(pauses.find(part), pauses.npos) << pauses;
}

TEST_F(Server, WithoutANetworkTheDialogComesAtOnce) {
    PretendNetwork(false);
    std::string text;
    HttpCache::Instance().Get(
        "a", {}, [&](const std::string& answer) { text = answer; }, HttpFlag::None, 30);
    for (int i = 0; i < 5; i++) GameRun::Frame();
    EXPECT_EQ(dialogs, 1);
    answers = {"good"};
    // The network has to be back before retry, since without it the request would only meet the
    // dialog again.
    PretendNetwork(true);
    retry();
    Serve(1);
    EXPECT_EQ(text, "good");
}

TEST_F(Server, WithoutAnAddressNothingIsAsked) {
    HttpCache::Instance().url = "";
    ServerLogin login;
    login.Login([] { FAIL(); });
    HttpCache::Instance().Get(
        "config", {}, [](const std::string&) { FAIL(); }, HttpFlag::Freeze, 30);
    std::string why;
    CDKey::TryGet("ABCD1234", nullptr, [&](const std::string& text) { why = text; });
    // The reason is given within the call. The other requests drop out silently, and even the one
    // with Freeze pauses nothing.
    EXPECT_EQ(why, "no server");
    EXPECT_EQ(dialogs, 0);
    EXPECT_EQ(pauses, "");
}

TEST(ServerReplies, MayHoldAnything) {
    Random::Seed(13);
    std::string good = R"({"code": 200, "data": {"idRewards": [{"id": 20002, "count": 100}]}})";
    for (int i = 0; i < 5000; i++) {
        std::string text = good;
        for (int k = Random::Range(1, 6); k > 0; k--)
            text[size_t(Random::Range(0, int(text.size())))] = "{}[]\",:01a\xC3 "[Random::Range(0, 13)];
        ServerReply reply(text);
        reply.Text("expire");
        ServerReply::Text(reply.Data(), "open");
    }
    // About a million open brackets would exhaust the stack of a parser that calls itself for each
    // level.
    std::string deep(1 << 20, '[');
    EXPECT_NE(ServerReply("{\"code\": " + deep + std::string(deep.size(), ']') + "}").code, "200");
    EXPECT_EQ(ServerReply(good).code, "200");
    EXPECT_EQ(ServerReply(R"({"code": "200"})").code, "200");
    EXPECT_EQ(ServerReply("").code, "");
}
