#pragma once

#include <algorithm>
#include <cstring>
#include <functional>
#include <memory>
#include <typeindex>
#include <vector>

#include "engine/object/Log.h"
#include "engine/object/Object.h"
#include "engine/object/TypeName.h"

namespace Engine {

template <class... Args>
class Event;

// A stored call that can be compared: two made from the same object and operation are equal, and so are
// copies of one closure. It doesn't keep its object, which may itself keep the callback: once the object is
// freed, the call does nothing.
template <class... Args>
class Callback {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    template <class T, class C, class Result, class... Parameters>
    Callback(T* object, Result (C::*operation)(Parameters...)) {
        static_assert(sizeof(operation) <= sizeof(Identity::operation));
        if constexpr (std::is_convertible_v<T*, Object*>) target = Ref<Object>(object);
        call = std::make_shared<std::function<void(Args...)>>(
            [object, operation, target = target](Args... args) {
                Pin<Object> stays(target);
                if (stays || !target.Handle()) (object->*operation)(std::forward<Args>(args)...);
            });
        identity.object = static_cast<const void*>(object);
        std::memcpy(identity.operation, &operation, sizeof operation);
        type = &typeid(T);
    }

    template <class F, class = std::enable_if_t<std::is_invocable_v<F&, Args...> &&
                                                !std::is_same_v<std::decay_t<F>, Callback>>>
    Callback(F function) {
        if constexpr (std::is_pointer_v<F>) {
            if (!function) return;
            std::memcpy(identity.operation, &function, sizeof function);
        }
        call = std::make_shared<std::function<void(Args...)>>(
            [function = std::move(function)](Args... args) mutable {
                function(std::forward<Args>(args)...);
            });
        if constexpr (!std::is_pointer_v<F>) identity.object = call.get();
        type = &typeid(F);
    }

    void operator()(Args... args) const {
        if (call) (*std::shared_ptr(call))(std::forward<Args>(args)...);
    }
    explicit operator bool() const { return call != nullptr; }
    bool operator==(const Callback& other) const {
        return identity == other.identity && target == other.target;
    }
    bool operator==(std::nullptr_t) const { return !call; }

    bool isAbsent() const { return target.Handle() && !target; }  // its object is destroyed
    // For the log: the class of its object, or where its closure was written.
    std::string Origin() const {
        return target.Raw() ? target.Raw()->ClassName() : PlaceName(TypeName(*type));
    }

private:
    friend class Event<Args...>;
    struct Identity {
        const void* object = nullptr;
        char operation[2 * sizeof(void*)] = {};
        bool operator==(const Identity& o) const {
            return object == o.object && !std::memcmp(operation, o.operation, sizeof operation);
        }
    };
    std::shared_ptr<std::function<void(Args...)>> call;
    Identity identity;
    Ref<Object> target;
    const std::type_info* type = &typeid(void);
};

// An ordered list of callbacks. Raising works on the list as it was, so handlers may add and remove freely.
// Who is destroyed hears nothing any more, though its memory may stand: its parts are gone.
template <class... Args>
class Event {
public:
    void Add(Callback<Args...> handler) {
        if (!handler) return;
        auto& changed = Changed();
        std::erase_if(changed, [](auto& one) { return one.isAbsent(); });
        changed.push_back(std::move(handler));
    }
    void Remove(const Callback<Args...>& handler) {  // the latest of equal ones
        if (!list) return;
        auto found = std::find(list->handlers.rbegin(), list->handlers.rend(), handler);
        if (found == list->handlers.rend()) return;
        auto place = list->handlers.rend() - found - 1;
        auto& changed = Changed();
        changed.erase(changed.begin() + place);
    }
    void Clear() { list = nullptr; }
    bool Empty() const { return Count() == 0; }
    size_t Count() const {  // of those who are not destroyed
        return list ? size_t(std::ranges::count_if(list->handlers, [](auto& one) { return !one.isAbsent(); }))
                    : 0;
    }

    // A handler that fails is logged and the next one still runs.
    void operator()(Args... args) const {
        if (!list) return;
        auto snapshot = list;
        for (auto& handler : snapshot->handlers)
            if (!handler.isAbsent())
                Guarded([&] { return "event handler of " + handler.Origin(); },
                        [&] { (*handler.call)(args...); });
    }
    // A handler that fails ends the raise, and its failure reaches the caller, with where it happened.
    void Raise(const std::string& event, Args... args) const {
        if (!list) return;
        auto snapshot = list;
        for (auto& handler : snapshot->handlers) {
            if (handler.isAbsent()) continue;
            try {
                (*handler.call)(args...);
            } catch (const std::exception& failure) {
                throw std::runtime_error(event + " in " + handler.Origin() + ": " + failure.what());
            }
        }
    }

private:
    // Shared with the raises that are under way; changed only while there are none.
    struct List : Object {
        std::vector<Callback<Args...>> handlers;
    };
    std::vector<Callback<Args...>>& Changed() {
        if (!list || list.Handle()->pins > 1) {
            auto fresh = New<List>();
            if (list) fresh->handlers = list->handlers;
            list = fresh;
        }
        return list->handlers;
    }

    Pin<List> list;
};

}  // namespace Engine
