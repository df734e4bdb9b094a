#pragma once

#include <chrono>

namespace Engine {

// Private to this room: when a picture comes to the window. A processor that draws still works on it after
// the last thing was handed over; meanwhile the next frame begins, and shows it before it draws anything
// itself.
class Showing {
public:
    static void Open();
    static void Close();
    static void Drawn();   // the picture is handed over
    static void Finish();  // shows it, if that is still to be done
    // Shows it if it is done by then.
    static void TryUntil(std::chrono::steady_clock::time_point end);
};

}  // namespace Engine
