#pragma once

#include <string>

namespace Engine {

// The window with its GL context.
class Window {
public:
    static bool Open(const std::string& title, int width, int height);  // false when there is no display
    static bool isOpen();
    static void Show();  // the drawn picture
    static void ToggleFullScreen();
    static void Resize(int width, int height);  // as large as the display: full screen
    static void Close();
};

}  // namespace Engine
