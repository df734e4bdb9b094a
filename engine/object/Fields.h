#pragma once

#include <bit>
#include <concepts>
#include <map>
#include <optional>
#include <tuple>
#include <unordered_map>

#include "engine/object/Describe.h"
#include "engine/object/Reader.h"

// Descriptions as data: one reader, one writer and one copier go through the fields of whatever is described.
namespace Engine {

class Fields;

// While a copy of objects is made: what stands in it for a part of the original.
using Remap = std::unordered_map<const Object*, Object*>;

// What can be done with the values of one type by who only knows where they stand.
struct ValueKind {
    struct Reference {  // a Ref, or a Pin, which keeps its target
        bool keeps;
        const char* target;  // the name of its class
        ObjectHandle* (*handle)(const void* reference);
        bool (*take)(void* reference, Object* object);  // false for an object of another class
    };
    struct List {  // a std::vector
        const ValueKind& item;
        size_t size;  // of an item
        char* (*first)(const void* list);
        size_t (*count)(const void* list);
        void (*make)(void* list, size_t count);  // so many new items in place of all that it held
    };

    void (*read)(Reader&, const Json&, void* value) = nullptr;
    Json (*write)(const void* value) = nullptr;  // null for what is only read
    void (*copy)(const void* from, void* to) = nullptr;
    int floats = 0;        // that make it up: a number, a vector, a colour
    bool isPlain = false;  // a number, a text or a name
    const Reference* reference = nullptr;
    const List* list = nullptr;
    const Fields& (*fields)() = nullptr;  // of what is described itself
};

// A described class.
class Fields {
public:
    struct Field {
        const char* name;
        ptrdiff_t place;  // in the object, in bytes
        const ValueKind* kind;
    };
    // What content may call, with arguments as JSON.
    struct Operation {
        const char* name;
        void (*call)(Object&, const Operation&, const Json& arguments);
        void (Object::*method)();  // `call` knows its own type

        void operator()(Object& object, const Json& arguments) const { call(object, *this, arguments); }
    };

    std::span<const Field> all() const { return fields; }  // those of the bases first
    std::span<const Field> own() const { return all().subspan(inherited); }
    const std::vector<Operation>& operations() const { return calls; }

    void Inherit(const Fields& base, ptrdiff_t place);
    void Add(const char* name, ptrdiff_t place, const ValueKind& kind);
    void Add(const Operation& operation);

    void Read(Reader& reader, const Json& json, void* object, bool namesMayBeOthers = false) const;
    Json Write(const void* object) const;
    // References to what was copied, too, point to its copy.
    void Copy(const void* from, void* to, const Remap& remap) const;
    // For who looks at an object: references by name; of what has fields of its own, nothing.
    Json Show(const void* object) const;

private:
    std::vector<Field> fields;
    size_t inherited = 0;
    std::vector<Operation> calls;
};

namespace Detail {
template <class T>
constexpr ValueKind MakeKind();
}
template <class T>
inline constexpr ValueKind kindOf = Detail::MakeKind<T>();
template <class T>
const Fields& FieldsOf();

// What a pointer to a member holds is where that stands in its class.
template <class Member>
ptrdiff_t PlaceOf(Member member) {
    return std::bit_cast<ptrdiff_t>(member);
}
template <class T, class Base>
ptrdiff_t PlaceOfBase() {
    char T::*first = std::bit_cast<char Base::*>(ptrdiff_t(0));
    return PlaceOf(first);
}

// Reads the members of a JSON object into the fields of the same names.
template <class T>
void ReadFields(Reader& reader, const Json& json, T& value, bool namesMayBeOthers = false) {
    FieldsOf<T>().Read(reader, json, &value, namesMayBeOthers);
}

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

template <class E>
std::span<const EnumValue> Values() {
    if constexpr (isDescribedEnum<E>)
        return ValuesOf(E());
    else
        return {};
}

template <class E>
constexpr bool isSet = requires(E flags) {
    requires std::same_as<decltype(flags | flags), E>;
};

template <class T>
constexpr const char* targetName = "SceneObject";
template <class T>
requires requires {
    T::className;
}
constexpr const char* targetName<T> = T::className;

template <class T, class Holder>
inline constexpr ValueKind::Reference referenceOf = {
    IsPin<Holder>::value, targetName<T>,
    [](const void* reference) { return static_cast<const Holder*>(reference)->Handle(); },
    [](void* reference, Object* object) {
        auto* target = dynamic_cast<T*>(object);
        if (target) *static_cast<Holder*>(reference) = Holder(target);
        return target != nullptr;
    }};
template <class T>
inline constexpr ValueKind::List listOf = {
    kindOf<T>, sizeof(T),
    [](const void* list) { return (char*)static_cast<const std::vector<T>*>(list)->data(); },
    [](const void* list) { return static_cast<const std::vector<T>*>(list)->size(); },
    [](void* list, size_t count) { *static_cast<std::vector<T>*>(list) = std::vector<T>(count); }};

bool ReadEnum(Reader& reader, const Json& json, std::span<const EnumValue> values, bool isSet,
              int64_t& value);
void ReadPath(Reader& reader, const Json& json, void* reference, const ValueKind::Reference& kind);
void ReadAddress(Reader& reader, const Json& json, void* reference, const ValueKind::Reference& kind);
void ReadList(Reader& reader, const Json& json, void* list, const ValueKind::List& kind);
Json WriteEnum(std::span<const EnumValue> values, int64_t value);
Json WriteFloats(const float* numbers, int count);
Json WriteBounds(const Bounds& bounds);
Json WriteCurve(const Curve& curve);
Json WriteList(const void* list, const ValueKind::List& kind);
}  // namespace Detail

template <std::integral Number>
void ReadValue(Reader& reader, const Json& json, Number& value) {
    using Limits = std::numeric_limits<Number>;
    constexpr auto most = int64_t(std::min<uint64_t>(Limits::max(), INT64_MAX));
    int64_t read = 0;
    if (ReadWhole(reader, json, read, int64_t(Limits::min()), most)) value = Number(read);
}

inline void ReadValue(Reader& reader, const Json& json, double& value) {
    ReadFraction(reader, json, value);
}

// By name; a list of names is a set of flags. What has no names is written as its number.
template <class E>
requires std::is_enum_v<E>
void ReadValue(Reader& reader, const Json& json, E& value) {
    int64_t read = 0;
    if (Detail::ReadEnum(reader, json, Detail::Values<E>(), Detail::isSet<E>, read)) value = E(read);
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
    Detail::ReadList(reader, json, &list, Detail::listOf<T>);
}
void ReadValue(Reader& reader, const Json& json, std::vector<bool>& list);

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
    Detail::ReadPath(reader, json, &value, Detail::referenceOf<T, Ref<T>>);
}

// An asset, by its address.
template <class T>
void ReadValue(Reader& reader, const Json& json, Pin<T>& value) {
    Detail::ReadAddress(reader, json, &value, Detail::referenceOf<T, Pin<T>>);
}

template <class T>
void ReadValue(Reader& reader, const Json& json, T& value) {
    static_assert(isDescribed<T>, "this type is not described");
    ReadFields(reader, json, value);
}

// The way back from described values to JSON: for saves, tests and tools. References are left out.
template <class T>
Json WriteValue(const T& value) {
    if constexpr (std::is_same_v<T, Rect>) {
        return Detail::WriteFloats(&value.x, 4);
    } else if constexpr (Detail::floatsIn<T> > 1) {
        return Detail::WriteFloats(reinterpret_cast<const float*>(&value), Detail::floatsIn<T>);
    } else if constexpr (std::is_same_v<T, Quaternion>) {
        return WriteValue(value.EulerAngles());
    } else if constexpr (std::is_same_v<T, Bounds>) {
        return Detail::WriteBounds(value);
    } else if constexpr (std::is_same_v<T, Curve>) {
        return Detail::WriteCurve(value);
    } else if constexpr (std::is_enum_v<T>) {
        return Detail::WriteEnum(Detail::Values<T>(), int64_t(value));
    } else if constexpr (Detail::IsOptional<T>::value) {
        return value ? WriteValue(*value) : Json();
    } else if constexpr (Detail::IsMap<T>::value) {
        Json object = Json::object();
        for (auto& [name, item] : value) object[name] = WriteValue(item);
        return object;
    } else if constexpr (Detail::IsRef<T>::value || Detail::IsPin<T>::value) {
        return nullptr;
    } else if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string> ||
                         std::is_same_v<T, Json> || std::is_same_v<T, std::vector<bool>>) {
        return value;
    } else if constexpr (Detail::IsVector<T>::value) {
        return Detail::WriteList(&value, Detail::listOf<typename T::value_type>);
    } else {
        static_assert(isDescribed<T>, "this type is not described");
        return FieldsOf<T>().Write(&value);
    }
}

namespace Detail {
template <class T>
constexpr bool isWritten =
    std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, std::string> ||
    std::is_same_v<T, Json> || floatsIn<T> || std::is_same_v<T, Rect> || std::is_same_v<T, Bounds> ||
    std::is_same_v<T, Quaternion> || std::is_same_v<T, Curve> || IsVector<T>::value || IsRef<T>::value ||
    IsPin<T>::value || isDescribed<T>;
template <class T>
constexpr bool isWritten<std::optional<T>> = isWritten<T>;
template <class T>
constexpr bool isWritten<std::map<std::string, T>> = isWritten<T>;
template <class T>
constexpr bool isWritten<std::unordered_map<std::string, T>> = isWritten<T>;

template <class T>
constexpr ValueKind MakeKind() {
    ValueKind kind;
    kind.read = [](Reader& reader, const Json& json, void* value) {
        ReadValue(reader, json, *static_cast<T*>(value));
    };
    if constexpr (isWritten<T>)
        kind.write = [](const void* value) { return WriteValue(*static_cast<const T*>(value)); };
    kind.floats = floatsIn<T>;
    kind.isPlain = std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, std::string> ||
                   std::is_same_v<T, std::vector<bool>>;
    if constexpr (IsVector<T>::value && !std::is_same_v<T, std::vector<bool>>) {
        kind.list = &listOf<typename T::value_type>;
    } else {
        if constexpr (std::is_copy_assignable_v<T>)
            kind.copy = [](const void* from, void* to) {
                *static_cast<T*>(to) = *static_cast<const T*>(from);
            };
        if constexpr (IsRef<T>::value)
            kind.reference = &referenceOf<typename IsRef<T>::Target, T>;
        else if constexpr (IsPin<T>::value)
            kind.reference = &referenceOf<typename IsPin<T>::Target, T>;
        else if constexpr (isDescribed<T>)
            kind.fields = &FieldsOf<T>;
    }
    return kind;
}

void ReadArguments(const char* operation, const Json& arguments, std::span<const ValueKind* const> kinds,
                   void* const* values);

// Arguments that are missing have their default values.
template <class Method, class... Values>
void Call(Object& object, const Fields::Operation& operation, const Json& arguments) {
    auto method = std::bit_cast<Method>(operation.method);
    if constexpr (sizeof...(Values) == 0) {
        (object.*method)();
    } else {
        std::tuple<Values...> values;
        std::apply(
            [&](auto&... value) {
                const ValueKind* kinds[] = {&kindOf<Values>...};
                void* places[] = {&value...};
                ReadArguments(operation.name, arguments, kinds, places);
                (object.*method)(value...);
            },
            values);
    }
}

// Gathers what a class names.
template <class T>
struct Gather {
    Fields& fields;

    template <class Base>
    void operator()(Base*) {
        fields.Inherit(FieldsOf<Base>(), PlaceOfBase<T, Base>());
    }
    template <class C, class Value>
    void operator()(const char* name, Value C::*member) {
        Value T::*own = member;
        if constexpr (!std::is_function_v<Value>)
            fields.Add(name, PlaceOf(own), kindOf<Value>);
        else if constexpr (std::is_base_of_v<Object, T>)
            AddOperation(name, own);
    }
    // Of several operations of one name content calls the one without arguments.
    void operator()(const char* name, void (T::*method)()) {
        if constexpr (std::is_base_of_v<Object, T>) AddOperation(name, method);
    }

    template <class Result, class... Parameters>
    void AddOperation(const char* name, Result (T::*method)(Parameters...)) {
        using Method = Result (Object::*)(Parameters...);
        fields.Add({name, &Call<Method, std::decay_t<Parameters>...>,
                    std::bit_cast<void (Object::*)()>(static_cast<Method>(method))});
    }
    template <class Result, class... Parameters>
    void AddOperation(const char* name, Result (T::*method)(Parameters...) const) {
        using Method = Result (Object::*)(Parameters...) const;
        fields.Add({name, &Call<Method, std::decay_t<Parameters>...>,
                    std::bit_cast<void (Object::*)()>(static_cast<Method>(method))});
    }
};
}  // namespace Detail

template <class T>
const Fields& FieldsOf() {
    static const Fields fields = [] {
        Fields made;
        T::Described::VisitBases(Detail::Gather<T>{made});
        T::VisitMembers(Detail::Gather<T>{made});
        return made;
    }();
    return fields;
}

}  // namespace Engine
