#pragma once

#include <chrono>
#include <compare>
#include <optional>
#include <string>
#include <string_view>

namespace Module {

// A date and time of day on the player's calendar, to the millisecond. The earliest, which stands for
// "never", is the beginning of the year 1.
class DateTime {
public:
    DateTime() = default;
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    static DateTime Local(std::chrono::system_clock::time_point moment);

    int year() const;
    int month() const;
    int day() const;
    int hour() const;
    int minute() const;
    int second() const;
    DateTime date() const;  // its midnight

    DateTime operator+(std::chrono::milliseconds span) const { return DateTime(sinceFirst + span); }
    std::chrono::milliseconds operator-(const DateTime& other) const { return sinceFirst - other.sinceFirst; }
    auto operator<=>(const DateTime&) const = default;

    std::string ToString() const;  // "3/7/2025 9:05:01 PM"
    // The same form; date or seconds alone may be missing, and the time may count to 24. Nothing when it is
    // no date.
    static std::optional<DateTime> Parse(std::string_view text);

private:
    explicit DateTime(std::chrono::milliseconds sinceFirst) : sinceFirst(sinceFirst) {}
    std::chrono::year_month_day Calendar() const;

    std::chrono::milliseconds sinceFirst{0};
};

}  // namespace Module
