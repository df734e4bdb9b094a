#pragma once

#include <map>
#include <string>
#include <tuple>
#include <unordered_map>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Writer.h"

namespace Engine {

enum Steps : unsigned { FrameStep = 1, AfterFrameStep = 2, PhysicsStep = 4 };

// Which steps a class has its own code for, so that the others cost nothing.
template <class T>
constexpr unsigned StepsOf() {
    using Plain = void (Component::*)();
    return (std::is_same_v<decltype(&T::OnFrame), Plain> ? 0u : unsigned(FrameStep)) |
           (std::is_same_v<decltype(&T::OnAfterFrame), Plain> ? 0u : unsigned(AfterFrameStep)) |
           (std::is_same_v<decltype(&T::OnPhysicsStep), Plain> ? 0u : unsigned(PhysicsStep));
}

// While a copy of objects is made: what stands in it for a part of the original.
using Remap = std::unordered_map<const Object*, Object*>;

template <class T>
void RemapReferences(T& value, const Remap& remap) {
    if constexpr (Detail::IsRef<T>::value) {
        if (auto found = remap.find(dynamic_cast<const Object*>(value.Raw())); value && found != remap.end())
            value = dynamic_cast<typename Detail::IsRef<T>::Target*>(found->second);
    } else if constexpr (Detail::IsVector<T>::value) {
        if constexpr (!std::is_same_v<typename T::value_type, bool>)
            for (auto& item : value) RemapReferences(item, remap);
    } else if constexpr (isDescribed<T>) {
        ForEachField<T>([&](const char*, auto pointer) { RemapReferences(value.*pointer, remap); });
    }
}

struct ClassInfo {
    // A field made of floats: a number, a vector or a colour.
    struct Floats {
        int count = 0;
        std::function<float*(Object&)> at;
    };

    std::string name;
    Pin<Object> (*create)() = nullptr;  // null for a class that only others derive from
    void (*read)(Reader&, const Json&, Object&) = nullptr;
    void (*copy)(const Object& from, Object& to, const Remap&) = nullptr;
    Json (*show)(const Object&) = nullptr;  // what stands in its fields, for whoever looks at them
    std::vector<std::string> fields;
    std::map<std::string, Floats> floats;  // those that clips can move
    // Operations that content calls by name, with arguments as JSON.
    std::map<std::string, std::function<void(Object&, const Json& arguments)>> operations;
    unsigned steps = 0;
    int order = 0;
};

// The classes that content may name. Each room adds its own in one function, called once at start.
class Classes {
public:
    template <class T>
    static void Add();
    template <class First, class Second, class... Others>
    static void Add() {
        Add<First>();
        Add<Second, Others...>();
    }
    static const ClassInfo* Find(const std::string& name);
    static const ClassInfo* Of(const Object& object) { return Find(object.ClassName()); }
    static std::vector<std::string> Names();

    // Calls a described operation of any object; false, and a line in the log, when it has none of that name.
    static bool Call(Object& object, const std::string& operation, const Json& arguments = Json::array());

private:
    static void Insert(ClassInfo info);
};

namespace Detail {
// Arguments that are missing have their default values.
template <class T, class... Values, class Operation>
std::function<void(Object&, const Json&)> CallWith(const char* name, Operation operation) {
    return [name, operation](Object& object, const Json& arguments) {
        std::tuple<Values...> values;
        Reader reader(std::string("arguments of ") + name);
        size_t index = 0;
        auto read = [&](auto& value) {
            if (arguments.is_array() && index < arguments.size()) ReadValue(reader, arguments[index], value);
            index++;
        };
        std::apply(
            [&](auto&... value) {
                (read(value), ...);
                (dynamic_cast<T&>(object).*operation)(value...);
            },
            values);
    };
}
template <class T, class C, class Result, class... Parameters>
auto MakeOperation(const char* name, Result (C::*operation)(Parameters...)) {
    return CallWith<T, std::decay_t<Parameters>...>(name, operation);
}
template <class T, class C, class Result, class... Parameters>
auto MakeOperation(const char* name, Result (C::*operation)(Parameters...) const) {
    return CallWith<T, std::decay_t<Parameters>...>(name, operation);
}

std::string NameOf(const ObjectHandle* handle);

// References by name; of what has fields of its own, nothing.
template <class T>
Json Shown(const T& value) {
    if constexpr (IsRef<T>::value || IsPin<T>::value) {
        return NameOf(value.Handle());
    } else if constexpr (IsVector<T>::value) {
        Json list = Json::array();
        for (const auto& item : value) list.push_back(Shown<typename T::value_type>(item));
        return list;
    } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, std::string>) {
        return WriteValue(value);
    } else {
        return {};
    }
}
}  // namespace Detail

template <class T>
constexpr int floatsIn = 0;
template <>
inline constexpr int floatsIn<float> = 1;
template <>
inline constexpr int floatsIn<Vector2> = 2;
template <>
inline constexpr int floatsIn<Vector3> = 3;
template <>
inline constexpr int floatsIn<Vector4> = 4;
template <>
inline constexpr int floatsIn<Color> = 4;

template <class T>
void Classes::Add() {
    ClassInfo info;
    info.name = T::className;
    if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>) {
        info.create = [] { return Pin<Object>(new T); };
    }
    info.read = [](Reader& reader, const Json& json, Object& object) {
        ReadFields(reader, json, static_cast<T&>(object));
    };
    info.copy = [](const Object& from, Object& to, const Remap& remap) {
        ForEachField<T>([&](const char*, auto pointer) {
            auto& value = static_cast<T&>(to).*pointer;
            value = static_cast<const T&>(from).*pointer;
            RemapReferences(value, remap);
        });
    };
    info.show = [](const Object& object) {
        Json fields;
        ForEachField<T>([&](const char* name, auto pointer) {
            fields[name] = Detail::Shown(static_cast<const T&>(object).*pointer);
        });
        return fields;
    };
    ForEachField<T>([&](const char* name, auto pointer) {
        info.fields.push_back(name);
        constexpr int count = floatsIn<std::decay_t<decltype(std::declval<T&>().*pointer)>>;
        if constexpr (count > 0)
            info.floats[name] = {
                count, [pointer](Object& object) { return (float*)&(static_cast<T&>(object).*pointer); }};
    });
    ForEachOperation<T>([&](const char* name, auto pointer) {
        info.operations[name] = Detail::MakeOperation<T>(name, pointer);
    });
    if constexpr (std::is_base_of_v<Component, T>) {
        info.steps = StepsOf<T>();
        info.order = T::stepOrder;
    }
    Insert(std::move(info));
}

}  // namespace Engine
