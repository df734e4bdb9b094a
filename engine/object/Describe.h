#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

// Inside a class: names its fields, and the operations that content may call, once for everything that needs
// names: templates, scenes, assets, database rows, saves, buttons and clip events. At most 64 names a class.
//   class Lantern : public Component {
//       LAMPLIT_DESCRIBE(Lantern, (Component), radius, flame, Light)
#define LAMPLIT_DESCRIBE(Class, Bases, ...)                      \
public:                                                          \
    static constexpr const char* className = #Class;             \
    using Described = Engine::ClassWithBases<Class, void Bases>; \
    template <class Visit>                                       \
    static void VisitMembers(Visit&& visit) {                    \
        LAMPLIT_EACH(LAMPLIT_MEMBER, Class, __VA_ARGS__)         \
    }

// The same for a component or an asset, which also answers its name at run time.
#define LAMPLIT_OBJECT(Class, Bases, ...)       \
    LAMPLIT_DESCRIBE(Class, Bases, __VA_ARGS__) \
    const char* ClassName() const override {    \
        return #Class;                          \
    }

// An enumeration whose values are known by name, too:
//   LAMPLIT_DEFINE_ENUM(MoveStyle, None, Walk, Run)
#define LAMPLIT_DEFINE_ENUM(Enum, ...) \
    enum class Enum { __VA_ARGS__ };   \
    LAMPLIT_ENUM(Enum, __VA_ARGS__)
// The same after one that is written out, as its values have numbers or comments.
#define LAMPLIT_ENUM(Enum, ...)                                                                         \
    inline std::span<const Engine::EnumValue> ValuesOf(Enum) {                                          \
        static constexpr Engine::EnumValue values[] = {LAMPLIT_EACH(LAMPLIT_VALUE, Enum, __VA_ARGS__)}; \
        return values;                                                                                  \
    }

#define LAMPLIT_MEMBER(Class, name) visit(#name, &Class::name);
#define LAMPLIT_VALUE(Enum, name) {#name, int64_t(Enum::name)},

// Do(about, name) for each name. A macro can't repeat itself: eight follow each other, and each further look
// at what came out goes on for another eight.
#define LAMPLIT_EACH(Do, about, ...)      \
    __VA_OPT__(LAMPLIT_LOOK(LAMPLIT_LOOK( \
        LAMPLIT_LOOK(LAMPLIT_LOOK(LAMPLIT_LOOK(LAMPLIT_LOOK(LAMPLIT_EACH1(Do, about, __VA_ARGS__))))))))
#define LAMPLIT_LOOK(...) __VA_ARGS__
#define LAMPLIT_EACH1(Do, about, name, ...) Do(about, name) __VA_OPT__(LAMPLIT_EACH2(Do, about, __VA_ARGS__))
#define LAMPLIT_EACH2(Do, about, name, ...) Do(about, name) __VA_OPT__(LAMPLIT_EACH3(Do, about, __VA_ARGS__))
#define LAMPLIT_EACH3(Do, about, name, ...) Do(about, name) __VA_OPT__(LAMPLIT_EACH4(Do, about, __VA_ARGS__))
#define LAMPLIT_EACH4(Do, about, name, ...) Do(about, name) __VA_OPT__(LAMPLIT_EACH5(Do, about, __VA_ARGS__))
#define LAMPLIT_EACH5(Do, about, name, ...) Do(about, name) __VA_OPT__(LAMPLIT_EACH6(Do, about, __VA_ARGS__))
#define LAMPLIT_EACH6(Do, about, name, ...) Do(about, name) __VA_OPT__(LAMPLIT_EACH7(Do, about, __VA_ARGS__))
#define LAMPLIT_EACH7(Do, about, name, ...) Do(about, name) __VA_OPT__(LAMPLIT_EACH8(Do, about, __VA_ARGS__))
#define LAMPLIT_EACH8(Do, about, name, ...) \
    Do(about, name) __VA_OPT__(LAMPLIT_EACH_MORE LAMPLIT_NOTHING()()(Do, about, __VA_ARGS__))
#define LAMPLIT_EACH_MORE() LAMPLIT_EACH1
#define LAMPLIT_NOTHING()

namespace Engine {

struct EnumValue {
    const char* name;
    int64_t value;
};

template <class T, class Bases>
struct ClassWithBases;
template <class T, class... Bases>
struct ClassWithBases<T, void(Bases...)> {
    using Class = T;
    // Calls visit with a pointer to each base; it is null, only its type counts.
    template <class Visit>
    static void VisitBases(Visit&& visit) {
        (visit(static_cast<Bases*>(nullptr)), ...);
    }
};

// What a class inherits is no description of its own.
template <class T>
concept IsDescribed = std::is_same_v<typename T::Described::Class, T>;
template <class T>
inline constexpr bool isDescribed = IsDescribed<T>;
template <class E>
inline constexpr bool isDescribedEnum = requires(E value) {
    ValuesOf(value);
};

// Calls visit(name, pointer to member) for each described field, those of the bases first.
template <class T, class Visit>
void ForEachField(Visit&& visit) {
    T::Described::VisitBases([&]<class Base>(Base*) { ForEachField<Base>(visit); });
    T::VisitMembers([&](const char* name, auto member) {
        if constexpr (std::is_member_object_pointer_v<decltype(member)>) visit(name, member);
    });
}

bool EqualIgnoringCase(std::string_view a, std::string_view b);
const EnumValue* FindValue(std::span<const EnumValue> values, std::string_view name);
std::string NameOfValue(std::span<const EnumValue> values, int64_t value);

// Letter case is ignored. False leaves the value alone.
template <class E>
bool EnumFromName(std::string_view name, E& value) {
    auto* found = FindValue(ValuesOf(value), name);
    if (found) value = E(found->value);
    return found;
}

// Empty for a value without a name.
template <class E>
std::string EnumName(E value) {
    return NameOfValue(ValuesOf(value), int64_t(value));
}

}  // namespace Engine
