#pragma once

#include <any>
#include <string>
#include <string_view>
#include <typeindex>
#include <variant>
#include <vector>

#include "engine/object/Describe.h"
#include "engine/object/Object.h"

namespace Module {
using namespace Engine;

// A value whose kind shows only at run time: an argument of a screen, a table's cell, a preference. It is
// nothing, a truth value, a number, a text, a member of an enumeration, an object (kept in memory) or any
// other copyable value.
class Value {
public:
    struct Member {
        std::type_index type;
        int64_t number = 0;
        std::string name;  // empty when it has none
    };

    Value() = default;
    Value(std::nullptr_t) {}
    template <class T, class = std::enable_if_t<!std::is_same_v<std::decay_t<T>, Value>>>
    Value(T&& value);

    bool IsNull() const { return held.index() == 0; }
    // Numbers convert into each other; an object is asked for as Ref or Pin of its class or an interface, and
    // nothing gives an absent one. Raises std::invalid_argument for a value of another kind.
    template <class T>
    T As() const;
    // Exactly this kind of the list below; null when it is another.
    template <class T>
    const T* Get() const {
        return std::get_if<T>(&held);
    }

    // "True", "12", "0.5", the name of an enumeration's member; empty for nothing.
    std::string ToString() const;
    // By content, objects by identity. Values of further kinds equal nothing.
    bool operator==(const Value& other) const;

private:
    template <class T>
    T Number() const;
    [[noreturn]] void WrongKind(const std::type_info& wanted) const;

    std::variant<std::monostate, bool, int, int64_t, float, double, std::string, Member, Pin<Object>,
                 std::any>
        held;
};

// What is handed to a screen or an event of which only the name is known.
using Args = std::vector<Value>;

namespace Detail {
template <class T>
struct Pointed : std::false_type {};
template <class T>
struct Pointed<T*> : std::true_type {
    using Target = T;
};
template <class T>
struct Pointed<Ref<T>> : std::true_type {
    using Target = T;
};
template <class T>
struct Pointed<Pin<T>> : std::true_type {
    using Target = T;
};

template <class T>
T* Raw(T* target) {
    return target;
}
template <class T>
T* Raw(const Ref<T>& target) {
    return target.Raw();
}
template <class T>
T* Raw(const Pin<T>& target) {
    return target.Get();
}

// Of an object or of an interface that an object implements.
template <class T>
Object* ObjectOf(T* target) {
    if constexpr (std::is_convertible_v<T*, const Object*>)
        return const_cast<Object*>(static_cast<const Object*>(target));
    else
        return const_cast<Object*>(dynamic_cast<const Object*>(target));
}
}  // namespace Detail

template <class T, class>
Value::Value(T&& value) {
    using Plain = std::decay_t<T>;
    if constexpr (std::is_base_of_v<Object, Plain>) {
        held = Pin<Object>(Detail::ObjectOf(&value));
    } else if constexpr (std::is_convertible_v<Plain, std::string_view>) {
        held = std::string(std::string_view(value));
    } else if constexpr (Detail::Pointed<Plain>::value) {
        if (auto* target = Detail::Raw(value)) held = Pin<Object>(Detail::ObjectOf(target));
    } else if constexpr (std::is_enum_v<Plain>) {
        std::string name;
        if constexpr (isDescribedEnum<Plain>) name = EnumName(value);
        held = Member{typeid(Plain), int64_t(value), std::move(name)};
    } else if constexpr (std::is_same_v<Plain, bool> || std::is_floating_point_v<Plain>) {
        held = value;
    } else if constexpr (std::is_integral_v<Plain>) {
        using Whole =
            std::conditional_t<sizeof(Plain) < sizeof(int) || std::is_same_v<Plain, int>, int, int64_t>;
        held = Whole(value);
    } else {
        held = std::any(std::forward<T>(value));
    }
}

template <class T>
T Value::Number() const {
    if (auto* number = std::get_if<int>(&held)) return T(*number);
    if (auto* number = std::get_if<int64_t>(&held)) return T(*number);
    if (auto* number = std::get_if<float>(&held)) return T(*number);
    if (auto* number = std::get_if<double>(&held)) return T(*number);
    WrongKind(typeid(T));
}

template <class T>
T Value::As() const {
    if constexpr (std::is_same_v<T, Value>) {
        return *this;
    } else if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, std::string>) {
        if (auto* value = std::get_if<T>(&held)) return *value;
    } else if constexpr (std::is_arithmetic_v<T>) {
        return Number<T>();
    } else if constexpr (std::is_enum_v<T>) {
        if (auto* member = std::get_if<Member>(&held); member && member->type == typeid(T))
            return T(member->number);
    } else if constexpr (Detail::Pointed<T>::value) {
        using Target = typename Detail::Pointed<T>::Target;
        if (IsNull()) return {};
        if (auto* object = std::get_if<Pin<Object>>(&held))
            if (auto* target = dynamic_cast<Target*>(object->Get())) return T(target);
    } else if (auto* other = std::get_if<std::any>(&held)) {
        if (auto* value = std::any_cast<T>(other)) return *value;
    }
    WrongKind(typeid(T));
}

}  // namespace Module
