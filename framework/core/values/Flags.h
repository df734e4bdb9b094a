#pragma once

#include <type_traits>

#include "engine/object/Describe.h"

// An enumeration like those of LAMPLIT_DEFINE_ENUM that counts from another number:
//   LAMPLIT_DEFINE_ENUM_FROM(1, MapType, Main, Door)
#define LAMPLIT_DEFINE_ENUM_FROM(number, Enum, First, ...) \
    enum class Enum { First = number, __VA_ARGS__ };       \
    LAMPLIT_ENUM(Enum, First, __VA_ARGS__)

// One whose members are bits, which are known by name, too: 1, 2, 4 and so on.
#define LAMPLIT_DEFINE_FLAGS(Enum, ...)                                       \
    enum class Enum##Place{__VA_ARGS__};                                      \
    enum class Enum { LAMPLIT_EACH(LAMPLIT_FLAG, Enum##Place, __VA_ARGS__) }; \
    LAMPLIT_ENUM(Enum, __VA_ARGS__)                                           \
    LAMPLIT_FLAGS(Enum)
#define LAMPLIT_FLAG(Place, name) name = 1 << int(Place::name),

// After an enumeration whose members are bits: sets of them are joined with | and asked with Has(set, flag).
#define LAMPLIT_FLAGS(Enum)                                                             \
    constexpr Enum operator|(Enum a, Enum b) {                                          \
        return Enum(std::underlying_type_t<Enum>(a) | std::underlying_type_t<Enum>(b)); \
    }                                                                                   \
    constexpr Enum operator&(Enum a, Enum b) {                                          \
        return Enum(std::underlying_type_t<Enum>(a) & std::underlying_type_t<Enum>(b)); \
    }                                                                                   \
    constexpr Enum operator~(Enum a) {                                                  \
        return Enum(~std::underlying_type_t<Enum>(a));                                  \
    }                                                                                   \
    constexpr bool Has(Enum set, Enum flag) {                                           \
        return (set & flag) != Enum(0);                                                 \
    }
