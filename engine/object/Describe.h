#pragma once

#include <boost/describe.hpp>
#include <boost/mp11.hpp>
#include <string>
#include <string_view>
#include <type_traits>

// Inside a class: names its fields, and the operations that content may call, once for everything that needs
// names: templates, scenes, assets, database rows, saves, buttons and clip events. At most 50 names a class.
//   class Lantern : public Component {
//       LAMPLIT_DESCRIBE(Lantern, (Component), radius, flame, Light)
#define LAMPLIT_DESCRIBE(Class, Bases, ...)                   \
    BOOST_DESCRIBE_CLASS(Class, Bases, (), (), (__VA_ARGS__)) \
public:                                                       \
    static constexpr const char* className = #Class;

// The same for a component or an asset, which also answers its name at run time.
#define LAMPLIT_OBJECT(Class, Bases, ...)       \
    LAMPLIT_DESCRIBE(Class, Bases, __VA_ARGS__) \
    const char* ClassName() const override {    \
        return #Class;                          \
    }

// An enumeration whose values are known by name, too:
//   LAMPLIT_DEFINE_ENUM(MoveStyle, None, Walk, Run)
#define LAMPLIT_DEFINE_ENUM(Enum, ...) BOOST_DEFINE_ENUM_CLASS(Enum, __VA_ARGS__)
// The same after one that is written out, as its values have numbers or comments.
#define LAMPLIT_ENUM(Enum, ...) BOOST_DESCRIBE_ENUM(Enum, __VA_ARGS__)

namespace Engine {

template <class T>
inline constexpr bool isDescribed = boost::describe::has_describe_members<T>::value;
template <class E>
inline constexpr bool isDescribedEnum = boost::describe::has_describe_enumerators<E>::value;

// Calls visit(name, pointer to member) for each described field, those of the bases first.
template <class T, class Visit>
void ForEachField(Visit&& visit) {
    using namespace boost::describe;
    if constexpr (isDescribed<T>) {
        boost::mp11::mp_for_each<describe_members<T, mod_any_access | mod_inherited>>(
            [&](auto member) { visit(member.name, member.pointer); });
    }
}

// The same for each described operation.
template <class T, class Visit>
void ForEachOperation(Visit&& visit) {
    using namespace boost::describe;
    if constexpr (isDescribed<T>) {
        boost::mp11::mp_for_each<describe_members<T, mod_any_access | mod_inherited | mod_function>>(
            [&](auto member) { visit(member.name, member.pointer); });
    }
}

inline bool EqualIgnoringCase(std::string_view a, std::string_view b) {
    auto low = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    if (a.size() != b.size()) return false;
    for (size_t i = 0; i < a.size(); i++)
        if (low(a[i]) != low(b[i])) return false;
    return true;
}

// Letter case is ignored. False leaves the value alone.
template <class E>
bool EnumFromName(std::string_view name, E& value) {
    bool found = false;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>([&](auto entry) {
        if (!found && EqualIgnoringCase(entry.name, name)) value = entry.value, found = true;
    });
    return found;
}

// Empty for a value without a name.
template <class E>
std::string EnumName(E value) {
    std::string result;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>([&](auto entry) {
        if (result.empty() && entry.value == value) result = entry.name;
    });
    return result;
}

}  // namespace Engine
