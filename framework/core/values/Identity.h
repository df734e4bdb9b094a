#pragma once

#include <cstdint>
#include <string>
#include <variant>

#include "engine/object/Object.h"

namespace Module {
using namespace Engine;

// By what a wait, a clock or a store is found again: an object, a text, a number or, for things that are no
// objects, an address. It keeps nothing alive. An empty one equals the empty ones.
class Identity {
public:
    Identity() = default;
    Identity(std::nullptr_t) {}
    Identity(std::string text) : value(std::move(text)) {}
    Identity(const char* text) : value(std::string(text)) {}
    Identity(int64_t number) : value(number) {}
    Identity(int number) : value(int64_t(number)) {}
    template <class T>
    Identity(const Ref<T>& target) : Identity(target.Raw()) {}
    template <class T>
    Identity(const Pin<T>& target) : Identity(target.Get()) {}
    template <class T>
    Identity(T* target) {
        if (!target) return;
        if constexpr (std::is_convertible_v<T*, const Object*>)
            value = Ref<const Object>(target);
        else if constexpr (std::is_polymorphic_v<T>) {
            if (auto* object = dynamic_cast<const Object*>(target))
                value = Ref<const Object>(object);
            else
                value = static_cast<const void*>(target);
        } else
            value = static_cast<const void*>(target);
    }

    bool operator==(const Identity& other) const = default;
    std::string ToString() const;

private:
    std::variant<std::monostate, Ref<const Object>, std::string, int64_t, const void*> value;
};

// Something with an identifying value of its own.
template <class T = Identity>
class Identify {
public:
    virtual ~Identify() = default;
    virtual T ID() const = 0;
};

}  // namespace Module
