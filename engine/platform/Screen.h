#pragma once

#include "engine/math/Shapes.h"

namespace Engine {

// What the game is shown on, in pixels. Without a window it is a screen all the same.
class Screen {
public:
    static int width() { return size.width; }
    static int height() { return size.height; }
    static float aspect() { return float(size.width) / float(size.height); }
    static void SetSize(int width, int height);
    // The part that no camera notch or rounded corner cuts off, from the lower left.
    static Rect safeArea();
    static void SetSafeArea(const Rect& area);

private:
    struct Size {
        int width = 1280, height = 720;
    };
    static Size size;
    static Rect safe;
};

}  // namespace Engine
