#pragma once

#include "engine/math/Shapes.h"

// The colours that screens change between. Templates write the same ones.
namespace Palette {
using Engine::Color;
// On lacquer
inline constexpr Color title = Color::Hex(0xFFF0CF), text = Color::Hex(0xEADFC6),
                       quiet = Color::Hex(0xB3A58C), dim = Color::Hex(0x8C7F6A),
                       danger = Color::Hex(0xD2472C);
// On paper
inline constexpr Color ink = Color::Hex(0x231A15), vermilion = Color::Hex(0xBE3A22);
// What is lit, on both
inline constexpr Color gold = Color::Hex(0xF2B44B);
}  // namespace Palette
