#pragma once

#include <algorithm>
#include <map>

#include "engine/math/Vector.h"
#include "framework/core/time/DateTime.h"
#include "framework/core/values/Culture.h"
#include "framework/core/values/Value.h"

namespace Module {

// Small operations on values that every room uses. Those on lists, objects and geometry are in ExtendLists.h,
// ExtendObjects.h and ExtendGeometry.h.
namespace ExtendUtil {

// What a loosely typed value says as a number, a truth value, a date: 0, false or the earliest date for
// nothing and for text that says none. Fractions become the nearest whole number, halves the even one;
// std::overflow_error is raised for a number out of range. "1" is no truth value.
int ToInt(const Value& value);
int64_t ToLong(const Value& value);
float ToFloat(const Value& value);
double ToDouble(const Value& value);
bool ToBool(const Value& value);
DateTime ToDateTime(const Value& value);

template <class E>
E ToEnum(const Value& value) {
    auto* text = value.Get<std::string>();
    if (!text || text->empty()) return value.As<E>();
    E member{};
    if (!EnumFromName(Culture::Trimmed(*text), member)) member = E(ToInt(value));
    return member;
}

template <class List>
std::vector<int> ToIntList(const List& list) {
    std::vector<int> numbers;
    for (auto& item : list) numbers.push_back(ToInt(item));
    return numbers;
}
template <class List>
requires(!std::is_convertible_v<List, std::string_view>) std::vector<float> ToFloatArray(const List& list) {
    std::vector<float> numbers;
    for (auto& item : list) numbers.push_back(ToFloat(item));
    return numbers;
}

std::vector<std::string> Split(std::string_view text, char separator);
std::vector<float> ToFloatArray(std::string_view text, char separator);
Vector4 ToVector(std::string_view text, char separator);  // up to four numbers, the others 0
Vector3 ToVector(std::string_view text);                  // "(1, 2, 3)"

inline bool IsNullOrEmpty(std::string_view text) {
    return text.empty();
}
inline bool NullOrEmptyEqual(std::string_view a, std::string_view b) {
    return a == b;
}
void ToLower(std::vector<std::string>& texts);
// "{0} of {1}" filled in.
std::string Format(const std::string& format, const Args& arguments);
// Hours of the last day as {0}, minutes as {1}, seconds as {2}.
std::string ToTimeShow(int seconds, const std::string& format);
std::string ToTimeShow(float seconds, const std::string& format);
std::string SpiteDot(int64_t value);      // "1,234,567"
std::string ToPrice(const Value& value);  // "$4.99", with the decimals that the value has

// Whichever bound is the larger one.
template <class T>
bool Between(T value, T min, T max) {
    return value >= std::min(min, max) && value <= std::max(min, max);
}
template <class T>
T Clamp(T value, T from, T to) {
    return std::clamp(value, std::min(from, to), std::max(from, to));
}
// The nearer bound.
template <class T>
T Spite(T value, T from, T to) {
    return to - value > value - from ? from : to;
}
int ToUpperInt(float value);  // 2.1 gives 3, -1.5 gives 0

// Names and values of "?a=1&b=2". Letter case of names doesn't count, nothing is unescaped.
struct IgnoreCase {
    bool operator()(const std::string& a, const std::string& b) const;
};
using Query = std::multimap<std::string, std::string, IgnoreCase>;
Query GetQueryString(std::string query);
inline Query GetQueryString(std::string query, const std::string& /*encoding*/, bool /*isEncoded*/) {
    return GetQueryString(std::move(query));
}
std::string GetHttpArgs(const std::string& address, const std::string& name);  // empty when absent

bool IsNewDay(const DateTime& newDay, const DateTime& last);  // on a later date
bool IsNewHour(const DateTime& newDay, const DateTime& last);

}  // namespace ExtendUtil
}  // namespace Module
