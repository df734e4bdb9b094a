#pragma once

#include <cstdint>
#include <typeinfo>

#include "engine/object/Fields.h"

// Described values as bytes and back. References to objects are left out.
namespace Module::ExtendUtil {
using namespace Engine;

template <class T>
std::vector<uint8_t> ToBuffer(const T& value) {
    return Json::to_cbor(Json::array({typeid(T).name(), WriteValue(value)}));
}

// A default value for no bytes. Raises std::bad_cast for those of another type.
template <class T>
T ToObject(const std::vector<uint8_t>& bytes) {
    T value{};
    if (bytes.empty()) return value;
    Json stored = Json::from_cbor(bytes);
    if (stored.at(0) != typeid(T).name()) throw std::bad_cast();
    Reader reader("buffer");
    ReadValue(reader, stored.at(1), value);
    return value;
}

// A copy that shares nothing: 0 takes the way through bytes, 1 that through text. Others copy nothing.
template <class T>
T DeepCopy(const T& value, int kind) {
    if (kind == 0) return ToObject<T>(ToBuffer(value));
    T copy{};
    if (kind != 1) return copy;
    Reader reader("copy");
    ReadValue(reader, Json::parse(WriteValue(value).dump()), copy);
    return copy;
}

}  // namespace Module::ExtendUtil
