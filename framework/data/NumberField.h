#pragma once

#include <cmath>
#include <cstdint>
#include <limits>
#include <string>
#include <type_traits>

#include "framework/core/values/ExtendUtil.h"

namespace Module {

template <class T>
class NumberField;

namespace Detail {
template <class T>
struct FieldBase {
    static constexpr bool is = false;
    using Type = T;
};
template <class T>
struct FieldBase<NumberField<T>> {
    static constexpr bool is = true;
    using Type = T;
};

// The base type that two operands are reckoned in: a fraction wins over a whole number, the wider over the
// narrower.
template <class A, class B>
using CommonBase = std::conditional_t<
    std::is_floating_point_v<A> || std::is_floating_point_v<B>,
    std::conditional_t<std::is_same_v<A, double> || std::is_same_v<B, double>, double, float>,
    std::conditional_t<(sizeof(A) > 4 || sizeof(B) > 4), int64_t, int32_t>>;

// Two operands of which one at least is a field, the other a field or a bare number.
template <class A, class B>
concept FieldOperands =
    (FieldBase<A>::is || FieldBase<B>::is) &&
    std::is_arithmetic_v<typename FieldBase<A>::Type>&& std::is_arithmetic_v<typename FieldBase<B>::Type>;

template <class A, class B>
using CommonOf = CommonBase<typename FieldBase<A>::Type, typename FieldBase<B>::Type>;
}  // namespace Detail

// Numbers that matter to the player: health, prices, amounts, attributes. They reckon like their base type,
// but whole ones never fault (they wrap, and dividing by zero gives zero), and fractions are equal when they
// are close.
template <class T>
class NumberField {
public:
    constexpr NumberField() = default;
    constexpr explicit NumberField(T value) : held(value) {}
    // Only to a type that holds more. Whole numbers become fractions by way of the nearest float.
    template <class U>
    requires(!std::is_same_v<T, U> &&
             std::is_same_v<Detail::CommonBase<T, U>, T>) constexpr NumberField(NumberField<U> other)
        : held(std::is_integral_v<T> ? T(other.value()) : T(float(other.value()))) {}

    constexpr T value() const { return held; }
    constexpr void value(T value) { held = value; }
    constexpr operator T() const { return held; }

    std::string ToString() const { return Value(held).ToString(); }

    template <class B>
    NumberField& operator+=(const B& b) {
        return *this = NumberField(T(*this + b));
    }
    template <class B>
    NumberField& operator-=(const B& b) {
        return *this = NumberField(T(*this - b));
    }
    template <class B>
    NumberField& operator*=(const B& b) {
        return *this = NumberField(T(*this * b));
    }
    template <class B>
    NumberField& operator/=(const B& b) {
        return *this = NumberField(T(*this / b));
    }

private:
    T held = 0;
};

using IntField = NumberField<int32_t>;
using LongField = NumberField<int64_t>;
using FloatField = NumberField<float>;
using DoubleField = NumberField<double>;

namespace Detail {
// Whole numbers wrap: reckoned without sign, then read with it.
template <class T, class Operation>
constexpr T Reckon(T a, T b, Operation operation) {
    if constexpr (std::is_integral_v<T>) {
        using Wrapping = std::make_unsigned_t<T>;
        return T(operation(Wrapping(a), Wrapping(b)));
    } else {
        return operation(a, b);
    }
}

template <class T>
constexpr T Divide(T a, T b) {
    if constexpr (std::is_integral_v<T>) {
        if (b == 0) return 0;
        if (b == -1) return Reckon(T(0), a, [](auto x, auto y) { return x - y; });
    }
    return a / b;
}

template <class T>
T Remainder(T a, T b) {
    if constexpr (std::is_integral_v<T>)
        return b == 0 ? a : b == -1 ? 0 : a % b;
    else
        return std::fmod(a, b);
}

// How far two values may lie apart and still be equal.
template <class A, class B>
constexpr CommonOf<A, B> Tolerance() {
    constexpr bool closer = std::is_same_v<A, DoubleField> && std::is_same_v<B, DoubleField>;
    return closer ? 1e-5f : 1e-4f;
}
}  // namespace Detail

#define LAMPLIT_FIELD_OPERATOR(sign, Result, expression)                       \
    template <class A, class B>                                                \
    requires Detail::FieldOperands<A, B>                                       \
    constexpr auto operator sign(const A& left, const B& right) {              \
        using T = Detail::CommonOf<A, B>;                                      \
        T a = NumberField<T>(left).value(), b = NumberField<T>(right).value(); \
        return Result(expression);                                             \
    }
LAMPLIT_FIELD_OPERATOR(+, NumberField<T>, Detail::Reckon(a, b, [](auto x, auto y) { return x + y; }))
LAMPLIT_FIELD_OPERATOR(-, NumberField<T>, Detail::Reckon(a, b, [](auto x, auto y) { return x - y; }))
LAMPLIT_FIELD_OPERATOR(*, NumberField<T>, Detail::Reckon(a, b, [](auto x, auto y) { return x * y; }))
LAMPLIT_FIELD_OPERATOR(/, NumberField<T>, Detail::Divide(a, b))
LAMPLIT_FIELD_OPERATOR(%, NumberField<T>, Detail::Remainder(a, b))
LAMPLIT_FIELD_OPERATOR(&, NumberField<T>, a& b)
LAMPLIT_FIELD_OPERATOR(|, NumberField<T>, a | b)
LAMPLIT_FIELD_OPERATOR(^, NumberField<T>, a ^ b)
LAMPLIT_FIELD_OPERATOR(<, bool, a < b)
LAMPLIT_FIELD_OPERATOR(>, bool, a > b)
LAMPLIT_FIELD_OPERATOR(<=, bool, a <= b)
LAMPLIT_FIELD_OPERATOR(>=, bool, a >= b)
#undef LAMPLIT_FIELD_OPERATOR

template <class A, class B>
requires Detail::FieldOperands<A, B>
constexpr bool operator==(const A& left, const B& right) {
    using T = Detail::CommonOf<A, B>;
    if constexpr (std::is_integral_v<T>)
        return T(left) == T(right);
    else
        return std::abs(T(left) - T(right)) < Detail::Tolerance<A, B>();
}
// Not the opposite of ==: neither holds for values exactly the tolerance apart, nor for what is no number.
template <class A, class B>
requires Detail::FieldOperands<A, B>
constexpr bool operator!=(const A& left, const B& right) {
    using T = Detail::CommonOf<A, B>;
    if constexpr (std::is_integral_v<T>)
        return T(left) != T(right);
    else
        return std::abs(T(left) - T(right)) > Detail::Tolerance<A, B>();
}

template <class T>
requires std::is_integral_v<T>
constexpr NumberField<T> operator<<(NumberField<T> a, int count) {
    return NumberField<T>(T(std::make_unsigned_t<T>(a.value()) << (count & int(sizeof(T) * 8 - 1))));
}
template <class T>
requires std::is_integral_v<T>
constexpr NumberField<T> operator>>(NumberField<T> a, int count) {
    return NumberField<T>(T(a.value() >> (count & int(sizeof(T) * 8 - 1))));
}
template <class T>
requires std::is_integral_v<T>
constexpr NumberField<T> operator~(NumberField<T> a) {
    return NumberField<T>(T(~a.value()));
}
template <class T>
constexpr NumberField<T> operator-(NumberField<T> a) {
    return NumberField<T>(0) - a;
}

class BoolField {
public:
    constexpr BoolField() = default;
    constexpr explicit BoolField(bool value) : held(value) {}
    constexpr bool value() const { return held; }
    constexpr void value(bool value) { held = value; }
    constexpr operator bool() const { return held; }
    std::string ToString() const { return held ? "True" : "False"; }

private:
    bool held = false;
};

namespace Detail {
template <class A, class B>
concept BoolOperands =
    (std::is_same_v<A, BoolField> ||
     std::is_same_v<B, BoolField>)&&std::is_convertible_v<A, bool>&& std::is_convertible_v<B, bool>;
}
template <class A, class B>
requires Detail::BoolOperands<A, B>
constexpr BoolField operator&(A a, B b) {
    return BoolField(bool(a) & bool(b));
}
template <class A, class B>
requires Detail::BoolOperands<A, B>
constexpr BoolField operator|(A a, B b) {
    return BoolField(bool(a) | bool(b));
}
template <class A, class B>
requires Detail::BoolOperands<A, B>
constexpr BoolField operator^(A a, B b) {
    return BoolField(bool(a) != bool(b));
}
constexpr BoolField operator!(BoolField a) {
    return BoolField(!a.value());
}

// From a number or from what a text, a cell or a preference says.
namespace ExtendUtil {
inline IntField ToIntField(const Value& value) {
    return IntField(ToInt(value));
}
inline LongField ToLongField(const Value& value) {
    return LongField(ToLong(value));
}
inline FloatField ToFloatField(const Value& value) {
    return FloatField(ToFloat(value));
}
inline DoubleField ToDoubleField(const Value& value) {
    return DoubleField(ToDouble(value));
}
inline BoolField ToBoolField(const Value& value) {
    return BoolField(ToBool(value));
}
}  // namespace ExtendUtil

}  // namespace Module
