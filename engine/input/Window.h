#pragma once

#include <string>

namespace Engine {

// For how many refreshes of a display each picture stands, so that all stand equally long and there are no
// fewer a second than wanted: 60 are 72 at 144 Hz.
constexpr int RefreshesEach(int displayRate, int pictures) {
    int each = (displayRate + 1) / pictures;  // 119.88 Hz are told as 119
    return each > 1 ? each : 1;
}

// The window with its GL context.
class Window {
public:
    static bool Open(const std::string& title, int width, int height);  // false when there is no display
    static bool isOpen();
    static void Show();  // the drawn picture
    // No more pictures a second than this, or the next rate that suits the display, which it gives back.
    static int Pace(int pictures);
    static void ToggleFullScreen();
    static void Resize(int width, int height);  // as large as the display: full screen
    static void Close();
    // In a box of the system's, for when there is no game to tell it.
    static void Tell(const std::string& title, const std::string& text);
};

}  // namespace Engine
