#pragma once

#include <optional>
#include <string>

namespace Engine {

// For how many refreshes of a display each picture stands, so that all stand equally long and there are no
// fewer a second than wanted: 60 are 72 at 144 Hz.
constexpr int RefreshesEach(int displayRate, int pictures) {
    int each = (displayRate + 1) / pictures;  // 119.88 Hz are told as 119
    return each > 1 ? each : 1;
}

// How much of the display the window takes.
enum class WindowSpan { OwnSize, Maximized, FullScreen };  // stored

// The window with its GL context.
class Window {
public:
    // In the same shape, but smaller, where the display is. False when there is none.
    static bool Open(const std::string& title, int width, int height);
    static bool isOpen();
    static bool isSeen();      // not minimized, nor on another desktop
    static WindowSpan span();  // while it is seen
    static void Show();        // the drawn picture
    // No more pictures a second than this, or the next rate that suits the display, which it gives back.
    static int Pace(int pictures);
    static void ToggleFullScreen();
    // As it was left. An absent span is told by the size.
    static void Restore(int width, int height, std::optional<WindowSpan> span);
    static void Close();
    // In a box of the system's, for when there is no game to tell it.
    static void Tell(const std::string& title, const std::string& text);
};

}  // namespace Engine
