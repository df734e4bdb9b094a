#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Module {

// How numbers are written and read in everything that is stored or shown, whatever the player's language:
// "1234.5".
namespace Culture {

std::string Text(float number);                     // at most 7 significant digits
std::string Text(double number);                    // at most 15
std::string Tenths(float number);                   // "20.3", "7": as the player reads figures
std::string Currency(double number, int decimals);  // "$1,234.50", "-$2"
std::string Grouped(std::string digits);            // "1,234,567"

// Blanks around the number are allowed; "," may stand between digits of a decimal number.
std::optional<int64_t> Integer(std::string_view text);
std::optional<double> Decimal(std::string_view text);

std::string_view Trimmed(std::string_view text);

}  // namespace Culture
}  // namespace Module
