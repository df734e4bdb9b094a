#include "game/data/ServerLogin.h"

#include "engine/object/Json.h"
#include "framework/core/run/GameDebug.h"
#include "game/data/DataMgr.h"
#include "game/data/HttpCache.h"
#include "game/data/ServerReply.h"

using namespace Module;
using Project::Data::PlayerSaveData;

std::optional<PlayerSaveData> ServerLogin::Account() {
    return DataMgr::Instance().GetSqlService<PlayerSaveData>().Where([](auto&) { return true; });
}

void ServerLogin::Login(std::function<void()> callback) {
    Ask(std::move(callback), false);
}

void ServerLogin::Ask(std::function<void()> callback, bool again) {
    if (!HttpCache::Instance().hasServer()) return;
    HttpArgs fields = {{"uid", Account().value().playerId}, {"channel", "1"}, {"type", "visitor"}};
    auto answered = [this, callback, again](const std::string& text) {
        ServerReply reply(text);
        PlayerSaveData row = Account().value();
        if (reply.code == "200") {
            // Half an answer must not take away what an earlier whole one gave.
            auto token = reply.Plain("token"), user = reply.Plain("userId");
            if (token && user) {
                row.expire = std::atoll(reply.Text("expire").c_str());
                row.token = *token;
                row.playerId = *user;
                DataMgr::Instance().GetSqlService<PlayerSaveData>().Update(row);
            } else {
                GameDebug::LogError("the game server's answer to the login lacks the user or the token");
            }
            if (callback) callback();
        } else if (reply.code == "-1") {  // the server does not know the token any more
            row.token.clear();
            DataMgr::Instance().GetSqlService<PlayerSaveData>().Update(row);
            if (again)
                GameDebug::LogError(
                    "the game server refuses the login; the menu tries again when it opens next");
            else
                Ask(callback, true);
        }
    };
    HttpCache::Instance().Post(loginUrl, fields, answered, false, HttpFlag::None, 30);
}
