#pragma once

#include <functional>
#include <memory>

#include "engine/time/Method.h"
#include "framework/core/run/Singleton.h"
#include "framework/data/HttpArgs.h"

namespace Module {

using HttpHeader = std::vector<std::pair<std::string, std::string>>;

// A request that was sent. It goes on for as long as the game does, whoever keeps it.
class HttpRequest {
public:
    ~HttpRequest();
    bool isDone();

    std::string url;
    long responseCode = 0;  // 0: nothing answered
    std::string text, error;

private:
    friend class NetWorkHttp;
    struct Transfer;
    std::unique_ptr<Transfer> transfer;
};
using HttpHandle = std::shared_ptr<HttpRequest>;

// Asks web servers without holding up the frame. The answer's text arrives in a later frame, the empty text
// when none came; what that means is up to who asked.
class NetWorkHttp : public Singleton<NetWorkHttp> {
public:
    using CallBack = std::function<void(const std::string& text)>;

    // Time-outs in seconds, 0 for none.
    HttpHandle Get(const std::string& url, const HttpArgs& args, CallBack callBack, int timeOut = 0,
                   const HttpHeader& header = {});
    HttpHandle Post(const std::string& url, const HttpArgs& args, CallBack callBack, int timeOut = 0,
                    const HttpHeader& header = {});

    static std::string GetJson(const Value& value);  // as it goes into a form
    static std::string CombineGetUrl(const std::string& url, const HttpArgs& args);
    static void OpenWeb(const std::string& url);  // in the player's browser

private:
    static HttpHandle Send(const std::string& url, const std::string* form, int timeOut,
                           const HttpHeader& header);
    static Method FinishGet(HttpHandle request, CallBack callBack);
    static Method FinishPost(HttpHandle request, CallBack callBack);
};

}  // namespace Module
