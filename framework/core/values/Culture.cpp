/*
 * Writes numbers as text with a fixed form and reads them back strictly. Writing goes through
 * printf formats, with commas put in afterwards; reading trims blanks and then demands that the
 * whole rest is one number. What can't be read comes back as nothing rather than as 0.
 */
#include "framework/core/values/Culture.h"

#include <charconv>
#include <cmath>
#include <cstdio>

namespace Module::Culture {

static std::string Significant(double number, int digits) {
    if (std::isnan(number)) return "NaN";
    if (std::isinf(number)) return number > 0 ? "∞" : "-∞";
    char text[40];
    // %G drops trailing zeros and turns to an exponent for large numbers: 12345678 at 7 digits is
    // "1.234568E+07". The test for 0 keeps "-0" away.
    std::snprintf(text, sizeof text, "%.*G", digits, number == 0 ? 0.0 : number);
    return text;
}

std::string Text(float number) {
    return Significant(number, 7);
}

std::string Text(double number) {
    return Significant(number, 15);
}

std::string Tenths(float number) {
    return Text(std::round(number * 10) / 10);
}

std::string Grouped(std::string digits) {
    // Goes from right to left, so an inserted comma doesn't shift the places still to come:
    // 1234567 gets one at 4, then at 1. Expects digits without a sign.
    for (int place = int(digits.size()) - 3; place > 0; place -= 3) digits.insert(size_t(place), 1, ',');
    return digits;
}

std::string Currency(double number, int decimals) {
    char text[400];
    std::snprintf(text, sizeof text, "%.*f", decimals, std::fabs(number));
    std::string digits = text;
    size_t whole = std::min(digits.find('.'), digits.size());
    return (number < 0 ? "-$" : "$") + Grouped(digits.substr(0, whole)) + digits.substr(whole);
}

std::string_view Trimmed(std::string_view text) {
    constexpr char blanks[] = " \t\r\n\v\f";
    size_t from = text.find_first_not_of(blanks);
    return from == text.npos ? "" : text.substr(from, text.find_last_not_of(blanks) - from + 1);
}

template <class T>
static std::optional<T> Parse(std::string_view text) {
    // from_chars knows no leading plus, so it is taken off here, and "+-5" is refused.
    if (!text.empty() && text[0] == '+') {
        text.remove_prefix(1);
        if (!text.empty() && text[0] == '-') return {};
    }
    T number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

std::optional<int64_t> Integer(std::string_view text) {
    return Parse<int64_t>(Trimmed(text));
}

std::optional<double> Decimal(std::string_view text) {
    std::string plain(Trimmed(text));
    size_t fraction = std::min(plain.find('.'), plain.size());
    // Each comma taken out moves the point one to the left. A comma in first place or after the
    // point stays and makes the parse fail.
    for (size_t place = plain.find(','); place != plain.npos && place > 0 && place < fraction;
         place = plain.find(',')) {
        plain.erase(place, 1);
        fraction--;
    }
    auto number = Parse<double>(plain);  // which also knows "nan" and "inf"
    return number && std::isfinite(*number) ? number : std::nullopt;
}

}  // namespace Module::Culture
