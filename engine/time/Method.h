#pragma once

#include <coroutine>
#include <source_location>
#include <utility>

#include "engine/object/Object.h"

namespace Engine {

void LogMethodFailure(const char* signature);

// The result type of every operation that waits:
//     Method Door::Open() { PlaySound(); co_await Routines::Seconds(*this, 2); leaf->SetActive(false); }
// It runs in its caller up to its first wait and gives the caller nothing. A failure is logged and ends the
// method only. While it waits, it pins the object whose operation it is; its frame belongs to the wait, and a
// wait that is dropped frees it without running the rest. Never write one as a lambda with captures: they die
// with the lambda.
class Method {
public:
    struct promise_type {
        promise_type() = default;
        template <class First, class... Rest>
        explicit promise_type(First&& first, Rest&&...) {
            using Self = std::remove_cvref_t<decltype(first)>;  // g++ 12 gets First itself wrong
            if constexpr (std::is_base_of_v<Object, Self>) self = Pin<Object>(const_cast<Self*>(&first));
        }
        Method get_return_object(std::source_location where = std::source_location::current()) {
            signature = where.function_name();
            return {};
        }
        std::suspend_never initial_suspend() noexcept { return {}; }
        std::suspend_never final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { LogMethodFailure(signature); }

        Pin<Object> self;
        const char* signature = "";
    };
};

// A suspended method, owned by the wait that will go on with it. Dropping it frees the method.
class Suspended {
public:
    Suspended() = default;
    explicit Suspended(std::coroutine_handle<> frame) : frame(frame) {}
    Suspended(Suspended&& other) noexcept : frame(std::exchange(other.frame, nullptr)) {}
    Suspended& operator=(Suspended&& other) noexcept {
        std::swap(frame, other.frame);
        return *this;
    }
    ~Suspended() {
        if (frame) frame.destroy();
    }

    explicit operator bool() const { return bool(frame); }
    void Resume() {
        if (frame) std::exchange(frame, nullptr).resume();
    }

private:
    std::coroutine_handle<> frame;
};

}  // namespace Engine
