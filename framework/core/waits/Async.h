#pragma once

#include <functional>

#include "engine/time/Method.h"
#include "framework/core/values/Identity.h"
#include "framework/core/waits/IProcess.h"

namespace Module {

// What a waiting method awaits; it always waits, even for 0 seconds.
class [[nodiscard]] AsyncTask {
public:
    AsyncTask(std::function<bool()> over, Identity key) : over(std::move(over)), key(std::move(key)) {}
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<> frame);
    void await_resume() const noexcept {}

private:
    std::function<bool()> over;
    Identity key;
};

// The game's waits: co_await Async::WaitforSeconds(2, this). All stand in one list, looked at once a frame in
// the order in which they were begun; a wait that is over goes on with its method right there, and one that
// the method then begins still has its first look in the same frame. The key, mostly the object that waits,
// lets StopAsync drop them.
class Async {
public:
    static AsyncTask WaitforSeconds(float time, Identity key = {});  // stands still while the game is paused
    static AsyncTask WaitforSecondsRealTime(float time, Identity key = {});
    static AsyncTask WaitUntil(std::function<bool()> predicate, Identity key = {});
    static AsyncTask WaitForEndOfFrame(Identity key = {});  // over at the second look
    static AsyncTask WaitProcess(Pin<IProcess> request, Identity key = {});
    // An asset handle, a web request: anything that points at something with isDone().
    template <class Operation>
    static AsyncTask WaitForAsyncOption(Operation operation, Identity key = {}) {
        return WaitUntil([operation = std::move(operation)] { return operation->isDone(); }, std::move(key));
    }

    // Their methods never go on.
    static void StopAsync(const Identity& key);

    static void Update();  // by SystemUpdate
    static void Clear();
    static int waiting();
};

}  // namespace Module
