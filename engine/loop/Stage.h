#pragma once

#include <functional>

#include "engine/loop/Options.h"

namespace Engine {

// The whole stage: opens its rooms, runs frame after frame, closes them.
class Stage {
public:
    // Rooms, classes and content folders; with a window where the options ask for one and there is a display.
    static void Open(const Options& options);
    static void Close();

    // One frame of this many seconds. The order within it is what everything above relies on.
    static void Frame(float seconds);

    // Frames until Quit, the end of the script or of the seconds asked for. Returns the exit code.
    static int Run();
    static void Quit(int exitCode = 0);

    static inline int frameRate = 60;  // frames a second at most; a little more where the display wants it

    static const Options& options();
    static bool hasWindow();
};

}  // namespace Engine
