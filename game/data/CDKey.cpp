/*
 * Redeems gift codes in two steps. TryGet tidies and checks the typed text, posts it with the
 * player's id, and hands the caller either a CDKey with its rewards or a reason for the failure.
 * GetReward then passes each line to the grant hook, inside one write of the player's progress.
 */
#include "game/data/CDKey.h"

#include <algorithm>

#include "game/data/DataMgr.h"
#include "game/data/HttpCache.h"
#include "game/data/ServerReply.h"

using namespace Module;

// Takes 7 to 10 ASCII letters or digits, counted after TryGet removed the blanks: "AB12 CD3"
// becomes "AB12CD3", just long enough.
static bool CanBeCode(const std::string& code) {
    auto latin = [](char c) {
        return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
    };
    return code.size() >= 7 && code.size() <= 10 && std::all_of(code.begin(), code.end(), latin);
}

// A reply without a list of rewards gives an empty key, which still counts as success. Numbers are
// read by way of text, and text that is no number becomes 0.
static CDKey ReadRewards(const Json& data) {
    CDKey key;
    if (!data.is_object()) return key;
    auto list = data.find("idRewards");
    if (list == data.end() || !list->is_array()) return key;
    for (auto& line : *list)
        key.rewards.push_back({std::atoi(ServerReply::Text(line, "id").c_str()),
                               std::atoi(ServerReply::Text(line, "count").c_str())});
    return key;
}

void CDKey::TryGet(const std::string& inputKey, std::function<void(const CDKey&)> callback,
                   std::function<void(const std::string&)> failcallback) {
    // Holds its own copy of failcallback, because the answer arrives after TryGet has returned. An
    // empty failcallback is allowed.
    auto fail = [failcallback](const std::string& why) {
        if (failcallback) failcallback(why);
    };
    std::string code = inputKey;
    std::erase(code, ' ');
    if (!CanBeCode(code)) return fail("match fail");
    if (!HttpCache::Instance().hasServer()) return fail("no server");
    auto account = ServerLogin::Account();
    HttpArgs fields = {{"code", code}, {"playerId", account ? account->playerId : ""}};
    auto answered = [callback, fail](const std::string& text) {
        ServerReply reply(text);
        if (reply.code != "200") return fail(reply.code);
        callback(ReadRewards(reply.Data()));
    };
    HttpCache::Instance().Post("api/v1/activity/redeem", fields, answered, true, HttpFlag::None, 30);
}

std::vector<CDKey::Reward> CDKey::GetReward() const {
    std::vector<Reward> granted;
    DataMgr::Instance().Together([&] {  // a code is good for once
        for (auto& reward : rewards)
            Guarded("a line of a gift code", [&] {
                if (grant(reward)) granted.push_back(reward);
            });
    });
    return granted;
}
