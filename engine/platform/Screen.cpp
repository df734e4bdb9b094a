/*
 * Keeps the screen's size, at least 1 by 1 so that the aspect never divides by zero, and its safe
 * area.
 */
#include "engine/platform/Screen.h"

#include <algorithm>

namespace Engine {

Screen::Size Screen::size;
Rect Screen::safe;

void Screen::SetSize(int width, int height) {
    size = {std::max(width, 1), std::max(height, 1)};
}

Rect Screen::safeArea() {
    // An area without width stands for the whole screen.
    return safe.width > 0 ? safe : Rect{0, 0, float(size.width), float(size.height)};
}

void Screen::SetSafeArea(const Rect& area) {
    safe = area;
}

}  // namespace Engine
