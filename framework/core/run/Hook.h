#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Module {

// All hooks of the program, so that the start can tell which of them nobody has filled.
class Hooks {
public:
    static std::vector<std::string> Missing();

protected:
    explicit Hooks(const char* name);
    Hooks(const Hooks& other) : Hooks(other.name) { isFilled = other.isFilled; }
    Hooks& operator=(const Hooks& other) { return isFilled = other.isFilled, *this; }
    ~Hooks();

    bool isFilled = false;

private:
    static std::vector<Hooks*>& all();
    const char* const name;
};

// A call that reaches up: a room declares it, and a room or floor above hands its part in, once, in its
// Add…Classes(). Until then it does what it was declared with, or nothing.
//     static inline Hook<bool(int more)> addMaxHp{"addMaxHp"};
template <class Signature>
class Hook;

template <class Result, class... Args>
class Hook<Result(Args...)> : private Hooks {
public:
    using Function = std::function<Result(Args...)>;

    explicit Hook(
        const char* name, Function otherwise = [](Args...) { return Result(); })
        : Hooks(name), call(std::move(otherwise)) {}
    template <class F, class = std::enable_if_t<std::is_invocable_r_v<Result, F&, Args...>>>
    Hook& operator=(F function) {
        call = std::move(function);
        isFilled = true;
        return *this;
    }
    Result operator()(Args... args) const { return call(std::forward<Args>(args)...); }

private:
    Function call;
};

}  // namespace Module
