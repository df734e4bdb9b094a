/*
 * Turns a value into JSON, with the form chosen at compile time from its type. Lists, maps,
 * optionals and described classes call WriteValue again for what they hold, so a whole tree is
 * written by one call on its root. Numbers, strings and Json values end the descent, and so do
 * references, which leave null in their place. A type that fits no branch and is not described
 * stops the build.
 */
#pragma once

#include "engine/object/Reader.h"

namespace Engine {

// The way back from described values to JSON: for saves, tests and tools. References are left out.
template <class T>
Json WriteValue(const T& value) {
    if constexpr (std::is_same_v<T, Vector2>)
        return {value.x, value.y};
    else if constexpr (std::is_same_v<T, Vector3>)
        return {value.x, value.y, value.z};
    else if constexpr (std::is_same_v<T, Vector4>)
        return {value.x, value.y, value.z, value.w};
    else if constexpr (std::is_same_v<T, Rect>)
        return {value.x, value.y, value.width, value.height};
    else if constexpr (std::is_same_v<T, Color>)
        return {value.r, value.g, value.b, value.a};
    else if constexpr (std::is_same_v<T, Quaternion>)
        return WriteValue(value.EulerAngles());
    else if constexpr (std::is_same_v<T, Curve>) {
        // Starts as an array, so that a curve without keys gives [] and not null.
        Json keys = Json::array();
        for (auto& key : value.keys) keys.push_back({key.time, key.value, key.inTangent, key.outTangent});
        return keys;
    } else if constexpr (std::is_enum_v<T>) {
        if constexpr (isDescribedEnum<T>) {
            // A value without a name, such as a mix of flags, falls through and is written as its
            // number.
            std::string name = EnumName(value);
            if (!name.empty()) return name;
        }
        return int64_t(value);
    } else if constexpr (Detail::IsOptional<T>::value) {
        return value ? WriteValue(*value) : Json();
    } else if constexpr (Detail::IsVector<T>::value) {
        Json list = Json::array();
        for (const auto& item : value) list.push_back(WriteValue<typename T::value_type>(item));
        return list;
    } else if constexpr (Detail::IsMap<T>::value) {
        Json object = Json::object();
        for (auto& [name, item] : value) object[name] = WriteValue(item);
        return object;
    } else if constexpr (Detail::IsRef<T>::value || Detail::IsPin<T>::value) {
        return nullptr;
    } else if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string> ||
                         std::is_same_v<T, Json>) {
        return value;
    } else {
        static_assert(isDescribed<T>, "this type is not described");
        Json object = Json::object();
        ForEachField<T>([&](const char* name, auto pointer) { object[name] = WriteValue(value.*pointer); });
        return object;
    }
}

}  // namespace Engine
