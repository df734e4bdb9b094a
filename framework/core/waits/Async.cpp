#include "framework/core/waits/Async.h"

#include <deque>
#include <utility>
#include <vector>

#include "engine/object/Log.h"
#include "engine/object/TypeName.h"
#include "framework/core/time/TimeHelper.h"

namespace Module {

namespace {

struct Wait {
    std::function<bool()> over;
    Identity key;
    Suspended method;
    bool ended = false;
};

std::deque<Wait> waits;  // places stay valid while methods add to it
bool updating = false, anyEnded = false;
bool toldOfEndless = false;  // once a run

void End(Wait& wait) {
    wait.ended = anyEnded = true;
}

// Frees the ended ones last: the end of a method's locals may stop or begin other waits.
void Sweep() {
    if (updating || !std::exchange(anyEnded, false)) return;
    std::vector<Wait> ended;
    auto kept = waits.begin();
    for (auto& wait : waits) {
        if (wait.ended) {
            ended.push_back(std::move(wait));
        } else {
            if (&*kept != &wait) *kept = std::move(wait);
            ++kept;
        }
    }
    waits.erase(kept, waits.end());
}

}  // namespace

void AsyncTask::await_suspend(std::coroutine_handle<> frame) {
    waits.push_back({std::move(over), std::move(key), Suspended(frame)});
}

AsyncTask Async::WaitforSeconds(float time, Identity key) {
    return {[left = time]() mutable { return (left -= TimeHelper::deltaTimeIgnorePause()) <= 0; },
            std::move(key)};
}

AsyncTask Async::WaitforSecondsRealTime(float time, Identity key) {
    return {[left = time]() mutable { return (left -= TimeHelper::unscaledDeltaTimeIgnorePause()) <= 0; },
            std::move(key)};
}

AsyncTask Async::WaitUntil(std::function<bool()> predicate, Identity key) {
    return {std::move(predicate), std::move(key)};
}

AsyncTask Async::WaitForEndOfFrame(Identity key) {
    return {[seen = false]() mutable { return std::exchange(seen, true); }, std::move(key)};
}

AsyncTask Async::WaitProcess(Pin<IProcess> request, Identity key) {
    return {[request = std::move(request)] { return request->isComplete(); }, std::move(key)};
}

void Async::StopAsync(const Identity& key) {
    for (auto& wait : waits)
        if (wait.key == key) End(wait);
    Sweep();
}

void Async::Update() {
    // A method that begins nothing but waits that are over at once would never let the frame end.
    constexpr int most = 10000;
    const size_t before = waits.size();
    int resumedAgain = 0;
    updating = true;
    for (size_t i = 0; i < waits.size(); i++) {
        if (i >= before && resumedAgain >= most) {
            if (!std::exchange(toldOfEndless, true))
                Log::Error("a method waits for nothing, over and over; it goes on in the next frame");
            break;
        }
        Wait& wait = waits[i];
        bool over = false;
        auto where = [&] { return "wait in " + PlaceName(TypeName(wait.over.target_type())); };
        if (!wait.ended && !Guarded(where, [&] { over = wait.over(); })) End(wait);
        if (over && !wait.ended) {
            End(wait);
            resumedAgain += i >= before;
            wait.method.Resume();
        }
    }
    updating = false;
    Sweep();
}

void Async::Clear() {
    for (auto& wait : waits) End(wait);
    Sweep();
    toldOfEndless = false;
}

int Async::waiting() {
    return int(waits.size());
}

}  // namespace Module
