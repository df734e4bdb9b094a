/*
 * Sends requests to the game's server and holds on to those that fail. Get and Post build a
 * Request for Send, and Answered either runs its callback or passes it through TryAgain to
 * NetWorkError. There, failed requests gather in retries behind a single dialog, whose retry
 * button sends them all through Send again. The flag asking tells that the dialog is pending,
 * lockedBack that the back key must be returned.
 */
#include "game/data/HttpCache.h"

#include "BuildSettings.h"
#include "engine/platform/Device.h"
#include "framework/core/run/GameDebug.h"
#include "framework/data/SDKManager.h"

using namespace Module;

static std::string Token() {
    auto account = ServerLogin::Account();
    return account ? account->token : "";
}

static bool BridgeNetwork() {
    auto& bridge = SDK::SDKManager::GetInstance().MyCommonSDK;
    return bridge && bridge->IsNetwork();
}

HttpCache::HttpCache() : url(BuildSettings::gameServer) {}

bool HttpCache::NetAvailable() {
    return Device::isNetworkReachable() || BridgeNetwork();
}

void HttpCache::Get(const std::string& path, const HttpArgs& args, CallBack callBack, HttpFlag flag,
                    int timeOut) {
    Send({false, path, args, std::move(callBack), true, flag, timeOut});
}
void HttpCache::Post(const std::string& path, const HttpArgs& args, CallBack callBack, bool hasHeader,
                     HttpFlag flag, int timeOut) {
    Send({true, path, args, std::move(callBack), hasHeader, flag, timeOut});
}

// The battle's two pauses have keys of their own.
static const char* PauseKey(bool post) {
    return post ? "WaitHttp" : "waitHttp";
}

void HttpCache::Send(const Request& request) {
    // Without a server the request ends here and its callback never runs.
    if (!hasServer()) return;
    const char* verb = request.post ? "Post" : "Get";
    if (!NetAvailable()) {
        GameDebug::LogError(verb, request.path, " 网络连接中断：NetWorkError：False，internetReachability:",
                            Device::isNetworkReachable() ? "True" : "False", ",SDK.IsNetwork",
                            BridgeNetwork() ? "True" : "False");
        // Leaves before the battle is paused, so each pause set below belongs to a request that
        // was handed to the client.
        return TryAgain(request);
    }
    HttpHeader header;
    // The token is read at each sending, so a retry carries the current one.
    if (request.hasHeader) header.emplace_back("Authorization", "Bearer " + Token());
    if (Has(request.flag, HttpFlag::Freeze)) {
        screens.pauseBattle(PauseKey(request.post), true);
        screens.showNetError(true);
    }
    auto answered = [this, request](const std::string& text) { Answered(request, text); };
    auto& client = NetWorkHttp::Instance();
    if (request.post)
        client.Post(url + request.path, request.args, answered, request.timeOut, header);
    else
        client.Get(url + request.path, request.args, answered, request.timeOut, header);
}

void HttpCache::Answered(const Request& request, const std::string& text) {
    if (Has(request.flag, HttpFlag::Freeze)) {
        screens.pauseBattle(PauseKey(request.post), false);
        screens.showNetError(false);
    }
    // Only a Post treats this text as no answer; a Get hands it to its callback.
    bool missing = request.post && text == "404 page not found";
    if (text.empty() || missing) {
        GameDebug::LogError(request.post ? "Post" : "Get", url, request.path, " 网络连接中断：返回字符串为",
                            missing ? text : "空");
        return TryAgain(request);
    }
    // While the dialog is pending, another request's answer must not free the back key.
    if (lockedBack && !asking) {
        lockedBack = false;
        screens.setCanPhysiceback(true);
    }
    request.callBack(text);
}

void HttpCache::TryAgain(Request request) {
    // Changes only this copy. A request sent with None runs in the background the first time and
    // holds the battle from its first retry on.
    request.flag = request.flag | HttpFlag::Freeze;
    NetWorkError([this, request] { Send(request); });
}

void HttpCache::NetWorkError(std::function<void()> retry) {
    retries.push_back(std::move(retry));
    // Three requests failing together thus give one dialog and three entries in retries.
    if (std::exchange(asking, true)) return;
    // In a second round the back key is already off by our own doing, so the old lockedBack has to
    // count. If someone else had switched it off, lockedBack stays false and Answered leaves the
    // key alone.
    lockedBack = lockedBack || screens.canPhysiceback();
    screens.setCanPhysiceback(false);
    screens.askRetry([this] {
        asking = false;
        // The list is emptied before it runs, and asking is cleared before that: a retry may fail
        // at once, and then queues itself anew and opens the next dialog.
        for (auto& again : std::exchange(retries, {})) again();
    });
}
