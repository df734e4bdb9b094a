#include "framework/data/NetWorkHttp.h"

#include <curl/curl.h>

#include "engine/object/Json.h"
#include "engine/platform/Device.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/time/DateTime.h"
#include "framework/core/waits/Async.h"

namespace Module {

// All transfers go on together whenever one of them is looked at.
static CURLM* Transfers() {
    static CURLM* all = (curl_global_init(CURL_GLOBAL_DEFAULT), curl_multi_init());
    return all;
}

struct HttpRequest::Transfer {
    CURL* handle = curl_easy_init();
    curl_slist* header = nullptr;
    std::string form;

    ~Transfer() {
        curl_multi_remove_handle(Transfers(), handle);
        curl_easy_cleanup(handle);
        curl_slist_free_all(header);
    }
};

HttpRequest::~HttpRequest() = default;

bool HttpRequest::isDone() {
    if (!transfer) return true;
    int running = 0, left = 0;
    curl_multi_perform(Transfers(), &running);
    while (CURLMsg* message = curl_multi_info_read(Transfers(), &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        HttpRequest* finished = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &finished);
        curl_easy_getinfo(message->easy_handle, CURLINFO_RESPONSE_CODE, &finished->responseCode);
        if (message->data.result != CURLE_OK) {
            finished->error = curl_easy_strerror(message->data.result);
            finished->text.clear();  // half an answer is none
        }
        finished->transfer.reset();
    }
    return !transfer;
}

static size_t Receive(char* part, size_t one, size_t count, void* target) {
    constexpr size_t longest = 16 << 20;
    auto& text = *static_cast<std::string*>(target);
    if (text.size() + count > longest) return 0;  // ends the transfer with an error
    text.append(part, one * count);
    return one * count;
}

static std::string Escaped(const std::string& text) {
    char* escaped = curl_easy_escape(nullptr, text.data(), int(text.size()));
    std::string result = text.empty() || !escaped ? "" : escaped;
    curl_free(escaped);
    return result;
}

template <class TextOf>
static std::string Joined(const HttpArgs& args, TextOf textOf) {
    std::string result;
    for (auto& [name, value] : args.Paramaters())
        result += (result.empty() ? "" : "&") + Escaped(name) + "=" + Escaped(textOf(value));
    return result;
}

std::string NetWorkHttp::GetJson(const Value& value) {
    if (auto* truth = value.Get<bool>()) return *truth ? "true" : "false";
    if (auto* member = value.Get<Value::Member>()) return std::to_string(member->number);
    if (auto* other = value.Get<std::any>()) {
        if (auto* date = std::any_cast<DateTime>(other)) return date->ToString();
        if (auto* json = std::any_cast<Json>(other)) return json->dump();
    }
    return value.ToString();
}

std::string NetWorkHttp::CombineGetUrl(const std::string& url, const HttpArgs& args) {
    if (!args.Length()) return url;
    return url + "?" + Joined(args, [](const Value& value) { return value.ToString(); });
}

HttpHandle NetWorkHttp::Send(const std::string& url, const std::string* form, int timeOut,
                             const HttpHeader& header) {
    auto request = std::make_shared<HttpRequest>();
    request->url = url;
    request->transfer = std::make_unique<HttpRequest::Transfer>();
    auto& transfer = *request->transfer;
    CURL* handle = transfer.handle;
    curl_easy_setopt(handle, CURLOPT_URL, url.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_PRIVATE, request.get());
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // the game waits for nobody who looks a name up
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, Receive);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, &request->text);
    if (timeOut > 0) curl_easy_setopt(handle, CURLOPT_TIMEOUT, long(timeOut));
    if (form) {
        transfer.form = *form;
        curl_easy_setopt(handle, CURLOPT_POSTFIELDS, transfer.form.c_str());
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE, long(transfer.form.size()));
    }
    for (auto& [name, value] : header) {
        std::string line = name + ": " + value;
        std::erase_if(line,
                      [](char c) { return c == '\r' || c == '\n'; });  // a value must not begin another line
        transfer.header = curl_slist_append(transfer.header, line.c_str());
    }
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer.header);
    curl_multi_add_handle(Transfers(), handle);
    return request;
}

HttpHandle NetWorkHttp::Get(const std::string& url, const HttpArgs& args, CallBack callBack, int timeOut,
                            const HttpHeader& header) {
    auto request = Send(CombineGetUrl(url, args), nullptr, timeOut, header);
    FinishGet(request, std::move(callBack));
    return request;
}

HttpHandle NetWorkHttp::Post(const std::string& url, const HttpArgs& args, CallBack callBack, int timeOut,
                             const HttpHeader& header) {
    std::string form = Joined(args, GetJson);
    auto request = Send(url, &form, timeOut, header);
    FinishPost(request, std::move(callBack));
    return request;
}

Method NetWorkHttp::FinishGet(HttpHandle request, CallBack callBack) {
    co_await Async::WaitForAsyncOption(request);
    GameDebug::LogError("Get", request->url, "  Http状态码", request->responseCode);
    try {
        callBack(request->text);
    } catch (const std::exception& fault) {
        GameDebug::LogError("Get: ", request->url, " \n回调出现错误:", fault.what());
    }
}

// Replies may hold a token: of their text, only the length goes into the log.
Method NetWorkHttp::FinishPost(HttpHandle request, CallBack callBack) {
    co_await Async::WaitForAsyncOption(request);
    if (request->responseCode == 0)
        GameDebug::LogError("Post", request->url, "  Http状态码", request->responseCode, ",错误码",
                            request->error);
    try {
        callBack(request->text);
    } catch (const std::exception& fault) {
        GameDebug::LogError("Post访问", request->url, " \n回调出现错误:", fault.what(),
                            " text: ", request->text.size());
    }
}

void NetWorkHttp::OpenWeb(const std::string& url) {
    Device::OpenAddress(url);
}

}  // namespace Module
