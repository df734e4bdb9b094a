/*
 * Turns moments into calendar dates and back, with a single count of milliseconds since the
 * beginning of year 1 as the only state. The parts of a date are worked out from that count on
 * demand, days through Calendar and times of day by remainders. Text goes out through ToString and
 * comes back through Parse, which loses the milliseconds.
 */
#include "framework/core/time/DateTime.h"

#include <cstdio>
#include <cstring>
#include <ctime>

namespace Module {

using namespace std::chrono;

static constexpr auto first = sys_days(year(1) / January / 1);

// Times of day are added as plain spans, unchecked: hour 24 gives the next midnight.
DateTime::DateTime(int y, int m, int d, int hour, int minute, int second)
    : sinceFirst(sys_days(std::chrono::year(y) / m / d) - first + hours(hour) + minutes(minute) +
                 seconds(second)) {}

DateTime DateTime::Local(system_clock::time_point moment) {
    // The system splits whole seconds only, so the milliseconds are added back at the end. tm
    // counts years from 1900 and months from 0, and a leap second, 60, is held at 59.
    std::time_t whole = system_clock::to_time_t(floor<seconds>(moment));
    std::tm local{};
    localtime_r(&whole, &local);
    DateTime result(local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min,
                    std::min(local.tm_sec, 59));
    return result + floor<milliseconds>(moment - floor<seconds>(moment));
}

year_month_day DateTime::Calendar() const {
    return year_month_day(first + floor<days>(sinceFirst));
}

int DateTime::year() const {
    return int(Calendar().year());
}
int DateTime::month() const {
    return int(unsigned(Calendar().month()));
}
int DateTime::day() const {
    return int(unsigned(Calendar().day()));
}
int DateTime::hour() const {
    return int(floor<hours>(sinceFirst).count() % 24);
}
int DateTime::minute() const {
    return int(floor<minutes>(sinceFirst).count() % 60);
}
int DateTime::second() const {
    return int(floor<seconds>(sinceFirst).count() % 60);
}
DateTime DateTime::date() const {
    return DateTime(floor<days>(sinceFirst));
}

std::string DateTime::ToString() const {
    auto calendar = Calendar();
    int h = hour();
    char text[64];
    // Hours 0 and 12 both show as 12: 0 is 12 AM, 12 is 12 PM, 21 is 9 PM.
    std::snprintf(text, sizeof text, "%u/%u/%04d %d:%02d:%02d %s", unsigned(calendar.month()),
                  unsigned(calendar.day()), int(calendar.year()), h % 12 ? h % 12 : 12, minute(), second(),
                  h < 12 ? "AM" : "PM");
    return text;
}

std::optional<DateTime> DateTime::Parse(std::string_view view) {
    std::string text(view);
    int month = 0, day = 0, year = 0, hour = 0, minute = 0, second = 0, read = 0;
    char half[3] = "";
    // %n stores how far the reading came and isn't counted in the result, so 3 means three
    // numbers.
    if (std::sscanf(text.c_str(), " %2d/%2d/%4d %n", &month, &day, &year, &read) != 3 || !read) return {};
    const char* rest = text.c_str() + read;
    if (*rest) {
        read = 0;
        if (std::sscanf(rest, "%d:%2d %n", &hour, &minute, &read) != 2 || !read) return {};
        rest += read;
        if (*rest == ':') {
            read = 0;
            if (std::sscanf(rest, ":%2d %n", &second, &read) != 1 || !read) return {};
            rest += read;
        }
        if (*rest) {
            read = 0;
            if (std::sscanf(rest, "%2[APMapm] %n", half, &read) != 1 || rest[read]) return {};
            bool afternoon = !strcasecmp(half, "PM");
            if ((!afternoon && strcasecmp(half, "AM")) || hour < 1 || hour > 12) return {};
            // 12 AM becomes 0, 12 PM stays 12 and 9 PM becomes 21.
            hour = hour % 12 + (afternoon ? 12 : 0);
        }
    }
    // Refuses days such as 2/30, which the constructor would not check.
    auto calendar = std::chrono::year(year) / month / day;
    if (!calendar.ok() || year < 1 || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 ||
        second > 59)
        return {};
    return DateTime(year, month, day, hour, minute, second);
}

}  // namespace Module
