#pragma once

#include "framework/core/run/Hook.h"
#include "framework/core/run/Singleton.h"
#include "framework/core/values/Flags.h"
#include "framework/data/NetWorkHttp.h"
#include "game/data/ServerLogin.h"

// Freeze: the battle stands and the network overlay shows while it waits.
enum class HttpFlag { None = 0, Freeze = 1 };
LAMPLIT_FLAGS(HttpFlag)

// What the calls need of the level and the screens. The room itself brings the dialogs, the level its pause.
struct ServerScreens {
    Module::Hook<void(const std::string& key, bool paused)> pauseBattle{"pauseBattle"};
    Module::Hook<void(bool shown)> showNetError{"showNetError"};
    // A dialog that cannot be stepped back from; its retry button runs the call. Without one, nothing is
    // tried again.
    Module::Hook<void(std::function<void()> retry)> askRetry{"askRetry"};
    Module::Hook<bool()> canPhysiceback{"canPhysiceback", [] { return true; }};
    Module::Hook<void(bool)> setCanPhysiceback{"setCanPhysiceback"};
};

// The game's way to its server. A request without an answer ends in a dialog that asks to try again; its
// callback runs once an answer of use has come. Without an address there is no server: nothing is asked, and
// nothing answers.
class HttpCache final : public Module::Singleton<HttpCache> {
public:
    using CallBack = Module::NetWorkHttp::CallBack;

    ServerLogin login;
    std::string url;  // ends in "/5/game/"; from the build's settings
    static bool NetAvailable();
    bool hasServer() const { return !url.empty(); }

    void Get(const std::string& path, const Module::HttpArgs& args, CallBack callBack, HttpFlag flag,
             int timeOut);
    void Post(const std::string& path, const Module::HttpArgs& args, CallBack callBack, bool hasHeader,
              HttpFlag flag, int timeOut);
    // Asks the player to try again. Requests that fail while the dialog is open wait for the same answer.
    void NetWorkError(std::function<void()> retry);

    HttpCache();

    static inline ServerScreens screens;

private:
    struct Request {
        bool post = false;
        std::string path;
        Module::HttpArgs args;
        CallBack callBack;
        bool hasHeader = false;
        HttpFlag flag = HttpFlag::None;
        int timeOut = 0;
    };
    void Send(const Request& request);
    void Answered(const Request& request, const std::string& text);
    void TryAgain(Request request);

    std::vector<std::function<void()>> retries;  // for which the dialog is open
    bool asking = false, lockedBack = false;     // the back key was taken away, and has to be given back
};
