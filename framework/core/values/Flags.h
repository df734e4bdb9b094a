#pragma once

#include <type_traits>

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
