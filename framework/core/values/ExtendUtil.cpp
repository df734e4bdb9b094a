/*
 * Converts loosely typed values and text into numbers, dates, vectors and lists, and formats
 * numbers for the player. The conversions look at the kind of value first and read its text only
 * when no direct way exists; unreadable text becomes 0, false or the earliest date. Split is the
 * base for vectors and query strings. The date comparisons at the end decide when a new day or
 * hour has come.
 */
#include "framework/core/values/ExtendUtil.h"

#include <cmath>
#include <stdexcept>

namespace Module::ExtendUtil {

static bool IsNumber(const Value& value) {
    return value.Get<int>() || value.Get<int64_t>() || value.Get<float>() || value.Get<double>();
}

// Null is 0 and a bool 0 or 1. A number outside the range of T raises overflow_error, whereas text
// that is unreadable or out of range gives 0.
template <class T>
static T ToWhole(const Value& value) {
    constexpr T least = std::numeric_limits<T>::min(), most = std::numeric_limits<T>::max();
    if (value.IsNull()) return 0;
    if (auto* truth = value.Get<bool>()) return *truth;
    if (value.Get<float>() || value.Get<double>()) {
        // Halves go to the even neighbour in the default rounding mode: 2.5 gives 2, 3.5 gives 4.
        // NaN fails the comparison below and so raises too. For int the bound is raised by one,
        // which lets 2147483647 through.
        double whole = std::nearbyint(value.As<double>());
        // The most as a double may be one too many, which only the comparison without equality keeps out.
        if (!(whole >= double(least) && whole < double(most) + (sizeof(T) < 8)))
            throw std::overflow_error("number out of range");
        return T(whole);
    }
    if (auto* member = value.Get<Value::Member>()) return T(member->number);
    int64_t number = 0;
    if (IsNumber(value)) {
        number = value.As<int64_t>();
        if (number < least || number > most) throw std::overflow_error("number out of range");
    } else if (auto parsed = Culture::Integer(value.ToString());
               parsed && *parsed >= least && *parsed <= most) {
        number = *parsed;
    }
    return T(number);
}

int ToInt(const Value& value) {
    return ToWhole<int>(value);
}

int64_t ToLong(const Value& value) {
    return ToWhole<int64_t>(value);
}

double ToDouble(const Value& value) {
    if (auto* truth = value.Get<bool>()) return *truth;
    if (auto* member = value.Get<Value::Member>()) return double(member->number);
    return IsNumber(value) ? value.As<double>() : Culture::Decimal(value.ToString()).value_or(0);
}

float ToFloat(const Value& value) {
    return IsNumber(value) ? value.As<float>() : float(Culture::Decimal(value.ToString()).value_or(0));
}

// Whole numbers are true unless 0. Everything else goes by its text, where only "true" in any case
// counts, so the text "1" is false.
bool ToBool(const Value& value) {
    if (value.Get<int>() || value.Get<int64_t>()) return value.As<int64_t>() != 0;
    return EqualIgnoringCase(Culture::Trimmed(value.ToString()), "True");
}

DateTime ToDateTime(const Value& value) {
    return DateTime::Parse(value.ToString()).value_or(DateTime());
}

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    // The <= yields a last empty part after a closing separator, and one empty part for empty
    // text, so the result is never empty. "a,,b" gives "a", "" and "b".
    for (size_t from = 0; from <= text.size();) {
        size_t to = std::min(text.find(separator, from), text.size());
        parts.emplace_back(text.substr(from, to - from));
        from = to + 1;
    }
    return parts;
}

std::vector<float> ToFloatArray(std::string_view text, char separator) {
    return ToFloatArray(Split(text, separator));
}

Vector4 ToVector(std::string_view text, char separator) {
    auto parts = ToFloatArray(text, separator);
    // Missing components become 0; those beyond the fourth are ignored.
    parts.resize(std::max<size_t>(parts.size(), 4));
    return {parts[0], parts[1], parts[2], parts[3]};
}

Vector3 ToVector(std::string_view text) {
    // The first and last characters are dropped whatever they are, as in "(1,2,3)". Shorter text
    // would make the length below wrap around.
    if (text.size() < 2) return {};
    auto all = ToVector(text.substr(1, text.size() - 2), ',');
    return {all.x, all.y, all.z};
}

void ToLower(std::vector<std::string>& texts) {
    for (auto& text : texts)
        for (char& c : text)
            if (c >= 'A' && c <= 'Z') c = char(c + 32);
}

// Replaces {0}, {1} and so on by the arguments. A brace without a valid index is copied as it
// stands: "{0}:{5}" with the single argument 7 gives "7:{5}". Inserted text isn't searched for
// braces again.
std::string Format(const std::string& format, const Args& arguments) {
    std::string text;
    for (size_t i = 0; i < format.size(); i++) {
        size_t end = format[i] == '{' ? format.find('}', i) : format.npos;
        auto index = end == format.npos
                         ? std::nullopt
                         : Culture::Integer(std::string_view(format).substr(i + 1, end - i - 1));
        if (index && *index >= 0 && *index < int64_t(arguments.size())) {
            text += arguments[*index].ToString();
            i = end;
        } else {
            text += format[i];
        }
    }
    return text;
}

std::string ToTimeShow(int seconds, const std::string& format) {
    // 3725 seconds give 1, 2 and 5. Hours start again at 24, so 90000 seconds show 1, 0, 0.
    return Format(format, {seconds / 3600 % 24, seconds / 60 % 60, seconds % 60});
}

std::string ToTimeShow(float seconds, const std::string& format) {
    // Rounds to milliseconds before cutting to seconds: 59.9996 counts as 60, but 59.9 as 59.
    return ToTimeShow(int(std::llround(double(seconds) * 1000) / 1000), format);
}

std::string SpiteDot(int64_t value) {
    std::string digits = std::to_string(value);
    // The sign would count as a digit: "-123456" would become "-,123,456".
    return value < 0 ? "-" + Culture::Grouped(digits.substr(1)) : Culture::Grouped(digits);
}

std::string ToPrice(const Value& value) {
    std::string text = value.ToString();
    size_t dot = text.find('.');
    // Shows as many decimals as the text has: "4.99" keeps two, "5" none.
    return Culture::Currency(ToDouble(value), dot == text.npos ? 0 : int(text.size() - dot - 1));
}

int ToUpperInt(float value) {
    int whole = int(value);
    return float(whole) == value ? whole : whole + 1;
}

bool IgnoreCase::operator()(const std::string& a, const std::string& b) const {
    // toupper is undefined for negative values, hence unsigned char. Texts that differ only in
    // case rank as equal.
    return std::lexicographical_compare(
        a.begin(), a.end(), b.begin(), b.end(),
        [](unsigned char x, unsigned char y) { return std::toupper(x) < std::toupper(y); });
}

Query GetQueryString(std::string query) {
    Query result;
    std::erase(query, '?');
    if (query.empty()) return result;
    for (auto& piece : Split(query, '&')) {
        auto parts = Split(piece, '=');
        // A piece without "=" gets an empty value. Names and values stay encoded as they came.
        result.emplace(parts[0], parts.size() > 1 ? parts[1] : "");
    }
    return result;
}

std::string GetHttpArgs(const std::string& address, const std::string& name) {
    size_t from = address.find('?');
    if (from == address.npos) return "";
    // Without a '#' the length becomes huge, and substr then takes all to the end.
    auto query = GetQueryString(address.substr(from, address.find('#', from) - from));
    auto found = query.find(name);
    return found == query.end() ? "" : found->second;
}

bool IsNewDay(const DateTime& newDay, const DateTime& last) {
    // Compares midnights, so a clock set back to an earlier day brings no new one.
    return newDay.date() > last.date();
}

bool IsNewHour(const DateTime& newDay, const DateTime& last) {
    if (IsNewDay(newDay, last)) return true;
    return newDay.day() == last.day() && newDay.hour() > last.hour();
}

}  // namespace Module::ExtendUtil
