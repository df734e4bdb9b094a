#pragma once

#include <concepts>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Shapes.h"
#include "engine/object/Describe.h"
#include "engine/object/Json.h"
#include "engine/object/Object.h"

namespace Engine {

BOOST_DESCRIBE_STRUCT(Bounds, (), (center, size))

// Reads authored JSON into described values. A wrong value is named in the log with file and line, the field
// keeps its default, and reading goes on.
class Reader {
public:
    // `text` is the file's own text, needed only to find the line of a fault.
    explicit Reader(std::string file, std::shared_ptr<const std::string> text = nullptr)
        : file(std::move(file)), text(std::move(text)) {}

    void Fault(const std::string& message);
    int Faults() const { return faults; }
    std::string Place() const;
    const std::vector<std::string>& steps() const { return path; }

    // While it lives, faults are reported below this member or element.
    class Step {
    public:
        Step(Reader& reader, std::string name) : reader(reader) { reader.path.push_back(std::move(name)); }
        ~Step() { reader.path.pop_back(); }

    private:
        Reader& reader;
    };

    // The template loader, which finds objects and components by their path once all of them exist. `assign`
    // is offered the object, then each of its components, until it takes one.
    struct Resolver {
        virtual ~Resolver() = default;
        virtual void ObjectReference(Reader& reader, const std::string& path,
                                     std::function<bool(Object*)> assign) = 0;
    };
    Resolver* resolver = nullptr;
    // Set by the asset room: the asset at an address, or null.
    static Object* (*findAsset)(const std::string& address);

    std::string file;

private:
    std::shared_ptr<const std::string> text;
    std::vector<std::string> path;
    int faults = 0;
};

namespace Detail {
template <class T>
struct IsVector : std::false_type {};
template <class T>
struct IsVector<std::vector<T>> : std::true_type {};
template <class T>
struct IsMap : std::false_type {};
template <class T>
struct IsMap<std::map<std::string, T>> : std::true_type {};
template <class T>
struct IsMap<std::unordered_map<std::string, T>> : std::true_type {};
template <class T>
struct IsOptional : std::false_type {};
template <class T>
struct IsOptional<std::optional<T>> : std::true_type {};
template <class T>
struct IsRef : std::false_type {};
template <class T>
struct IsRef<Ref<T>> : std::true_type {
    using Target = T;
};
template <class T>
struct IsPin : std::false_type {};
template <class T>
struct IsPin<Pin<T>> : std::true_type {
    using Target = T;
};
}  // namespace Detail

bool ReadNumbers(Reader& reader, const Json& json, float* numbers, int count);
bool ReadColor(Reader& reader, const Json& json, Color& color);

template <class T>
void ReadFields(Reader& reader, const Json& json, T& value, bool namesMayBeOthers = false);

template <class E>
concept Enumeration = std::is_enum_v<E>;

// How each type is written. A room that stores a type of its own gives one more overload beside the type.
void ReadValue(Reader& reader, const Json& json, bool& value);
void ReadValue(Reader& reader, const Json& json, std::string& value);
void ReadValue(Reader& reader, const Json& json, Json& value);
void ReadValue(Reader& reader, const Json& json, Vector2& value);
void ReadValue(Reader& reader, const Json& json, Vector3& value);  // one number is all three
void ReadValue(Reader& reader, const Json& json, Vector4& value);
void ReadValue(Reader& reader, const Json& json, Rect& value);
void ReadValue(Reader& reader, const Json& json, Quaternion& value);  // Euler angles
void ReadValue(Reader& reader, const Json& json, Color& value);
void ReadValue(Reader& reader, const Json& json, Curve& value);

template <std::integral Number>
void ReadValue(Reader& reader, const Json& json, Number& value) {
    if (!json.is_number_integer()) return reader.Fault("expected a whole number");
    value = json.get<Number>();
}

template <std::floating_point Number>
void ReadValue(Reader& reader, const Json& json, Number& value) {
    if (!json.is_number()) return reader.Fault("expected a number");
    value = json.get<Number>();
}

// By name; a list of names is a set of flags. What has no names is written as its number.
template <Enumeration E>
void ReadValue(Reader& reader, const Json& json, E& value) {
    if (json.is_number_integer()) {
        value = E(json.get<int64_t>());
    } else if (!isDescribedEnum<E> || !(json.is_array() || json.is_string())) {
        reader.Fault("expected a name");
    } else if constexpr (isDescribedEnum<E>) {
        if (json.is_string()) {
            auto& name = json.get_ref<const std::string&>();
            if (!EnumFromName(name, value)) reader.Fault("unknown name \"" + name + "\"");
            return;
        }
        std::underlying_type_t<E> flags = 0;
        for (auto& name : json) {
            E one{};
            ReadValue(reader, name, one);
            flags |= std::underlying_type_t<E>(one);
        }
        value = E(flags);
    }
}

template <class T>
void ReadValue(Reader& reader, const Json& json, std::optional<T>& value) {
    if (json.is_null())
        value.reset();
    else
        ReadValue(reader, json, value.emplace());
}

template <class T>
void ReadValue(Reader& reader, const Json& json, std::vector<T>& list) {
    if (!json.is_array()) return reader.Fault("expected a list");
    list.clear();
    list.resize(json.size());  // before reading: references are assigned later, into their final place
    for (size_t i = 0; i < json.size(); i++) {
        Reader::Step step(reader, std::to_string(i));
        if constexpr (std::is_same_v<T, bool>) {
            bool item = false;
            ReadValue(reader, json[i], item);
            list[i] = item;
        } else {
            ReadValue(reader, json[i], list[i]);
        }
    }
}

template <class Map>
requires(Detail::IsMap<Map>::value) void ReadValue(Reader& reader, const Json& json, Map& map) {
    if (!json.is_object()) return reader.Fault("expected names with values");
    for (auto& [name, item] : json.items()) {
        Reader::Step step(reader, name);
        ReadValue(reader, item, map[name]);
    }
}

// An object or component of this template or scene, by its path.
template <class T>
void ReadValue(Reader& reader, const Json& json, Ref<T>& value) {
    if (json.is_null()) return;
    if (!json.is_string()) return reader.Fault("expected a path");
    if (!reader.resolver) return reader.Fault("no objects can be referred to here");
    reader.resolver->ObjectReference(reader, json.get<std::string>(), [&value](Object* found) {
        auto* typed = dynamic_cast<T*>(found);
        if (typed) value = typed;
        return typed != nullptr;
    });
}

// An asset, by its address.
template <class T>
void ReadValue(Reader& reader, const Json& json, Pin<T>& value) {
    if (json.is_null()) return;
    if (!json.is_string()) return reader.Fault("expected an address");
    auto& address = json.get_ref<const std::string&>();
    Object* asset = Reader::findAsset ? Reader::findAsset(address) : nullptr;
    if (auto* typed = dynamic_cast<T*>(asset))
        value = Pin<T>(typed);
    else if (!address.empty())
        reader.Fault("no such asset of this kind: \"" + address + "\"");
}

template <class T>
void ReadValue(Reader& reader, const Json& json, T& value) {
    static_assert(isDescribed<T>, "this type is not described");
    ReadFields(reader, json, value);
}

// Reads the members of a JSON object into the fields of the same names.
template <class T>
void ReadFields(Reader& reader, const Json& json, T& value, bool namesMayBeOthers) {
    if (!json.is_object()) return reader.Fault("expected names with values");
    size_t known = 0;
    ForEachField<T>([&](const char* name, auto pointer) {
        auto found = json.find(name);
        if (found == json.end()) return;
        known++;
        Reader::Step step(reader, name);
        ReadValue(reader, *found, value.*pointer);
    });
    if (known == json.size() || namesMayBeOthers) return;
    for (auto& [name, item] : json.items()) {
        bool is = false;
        ForEachField<T>([&](const char* field, auto) { is |= name == field; });
        if (!is) {
            Reader::Step step(reader, name);
            reader.Fault("no such field");
        }
    }
}

}  // namespace Engine
