#pragma once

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
bool ReadCurve(Reader& reader, const Json& json, Curve& curve);

template <class T>
void ReadFields(Reader& reader, const Json& json, T& value, bool namesMayBeOthers = false);

// A room that stores a type of its own gives an overload ReadValue(Reader&, const Json&, Type&) beside the
// type.
template <class T>
void ReadValue(Reader& reader, const Json& json, T& value) {
    if constexpr (std::is_same_v<T, bool>) {
        if (json.is_boolean())
            value = json.template get<bool>();
        else
            reader.Fault("expected true or false");
    } else if constexpr (std::is_enum_v<T>) {
        if constexpr (isDescribedEnum<T>) {
            if (json.is_array()) {  // a set of flags
                std::underlying_type_t<T> flags = 0;
                for (auto& name : json) {
                    T one{};
                    ReadValue(reader, name, one);
                    flags |= std::underlying_type_t<T>(one);
                }
                value = T(flags);
                return;
            }
            if (json.is_string()) {
                if (!EnumFromName(json.template get_ref<const std::string&>(), value))
                    reader.Fault("unknown name \"" + json.template get<std::string>() + "\"");
                return;
            }
        }
        if (json.is_number_integer())
            value = T(json.template get<int64_t>());
        else
            reader.Fault("expected a name");
    } else if constexpr (std::is_integral_v<T>) {
        if (json.is_number_integer())
            value = json.template get<T>();
        else
            reader.Fault("expected a whole number");
    } else if constexpr (std::is_floating_point_v<T>) {
        if (json.is_number())
            value = json.template get<T>();
        else
            reader.Fault("expected a number");
    } else if constexpr (std::is_same_v<T, std::string>) {
        if (json.is_string())
            value = json.template get<std::string>();
        else
            reader.Fault("expected a text");
    } else if constexpr (std::is_same_v<T, Json>) {
        value = json;
    } else if constexpr (std::is_same_v<T, Vector2>) {
        ReadNumbers(reader, json, &value.x, 2);
    } else if constexpr (std::is_same_v<T, Vector3>) {
        if (json.is_number())
            value = Vector3::one * json.template get<float>();
        else
            ReadNumbers(reader, json, &value.x, 3);
    } else if constexpr (std::is_same_v<T, Vector4> || std::is_same_v<T, Rect>) {
        ReadNumbers(reader, json, &value.x, 4);
    } else if constexpr (std::is_same_v<T, Quaternion>) {  // written as Euler angles
        Vector3 degrees;
        if (ReadNumbers(reader, json, &degrees.x, 3)) value = Quaternion::Euler(degrees);
    } else if constexpr (std::is_same_v<T, Color>) {
        ReadColor(reader, json, value);
    } else if constexpr (std::is_same_v<T, Curve>) {
        ReadCurve(reader, json, value);
    } else if constexpr (Detail::IsOptional<T>::value) {
        if (json.is_null())
            value.reset();
        else
            ReadValue(reader, json, value.emplace());
    } else if constexpr (Detail::IsVector<T>::value) {
        if (!json.is_array()) return reader.Fault("expected a list");
        value.clear();
        value.resize(json.size());  // before reading: references are assigned later, into their final place
        for (size_t i = 0; i < json.size(); i++) {
            Reader::Step step(reader, std::to_string(i));
            if constexpr (std::is_same_v<typename T::value_type, bool>) {
                bool item = false;
                ReadValue(reader, json[i], item);
                value[i] = item;
            } else {
                ReadValue(reader, json[i], value[i]);
            }
        }
    } else if constexpr (Detail::IsMap<T>::value) {
        if (!json.is_object()) return reader.Fault("expected names with values");
        for (auto& [name, item] : json.items()) {
            Reader::Step step(reader, name);
            ReadValue(reader, item, value[name]);
        }
    } else if constexpr (Detail::IsRef<T>::value || Detail::IsPin<T>::value) {
        // Ref: an object or component of this template or scene. Pin: an asset, by address.
        if (json.is_null()) return;
        if (!json.is_string()) return reader.Fault("expected a path or an address");
        using Target =
            typename std::conditional_t<Detail::IsRef<T>::value, Detail::IsRef<T>, Detail::IsPin<T>>::Target;
        const std::string& name = json.template get_ref<const std::string&>();
        if constexpr (Detail::IsRef<T>::value) {
            if (!reader.resolver) return reader.Fault("no objects can be referred to here");
            reader.resolver->ObjectReference(reader, name, [&value](Object* found) {
                auto* typed = dynamic_cast<Target*>(found);
                if (typed) value = typed;
                return typed != nullptr;
            });
        } else {
            Object* asset = Reader::findAsset ? Reader::findAsset(name) : nullptr;
            if (auto* typed = dynamic_cast<Target*>(asset))
                value = Pin<Target>(typed);
            else if (!name.empty())
                reader.Fault("no such asset of this kind: \"" + name + "\"");
        }
    } else if constexpr (isDescribed<T>) {
        ReadFields(reader, json, value);
    } else {
        static_assert(isDescribed<T>, "this type is not described");
    }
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
