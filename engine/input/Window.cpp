#include "engine/input/Window.h"

#include <SDL.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <utility>

#include "engine/object/Log.h"
#include "engine/platform/Device.h"

namespace Engine {

static SDL_Window* window = nullptr;
static SDL_GLContext context = nullptr;
static int refreshesEach = 1;  // of the display, for a picture

// When the display goes away, its library ends the program in the middle of a frame. The save thread, begun
// later than this, has finished by now; all else can't be taken apart any more.
static void EndAtOnce() {
    if (context) std::_Exit(EXIT_FAILURE);
}

bool Window::Open(const std::string& title, int width, int height) {
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        Log::Warning("there is no display: ", SDL_GetError());
        return false;
    }
    // Who closes the terminal closes the game, as by the window's cross: SDL asks it to end for SIGTERM.
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
    context = window ? SDL_GL_CreateContext(window) : nullptr;
    if (!context) {
        Log::Error("the window could not be opened: ", SDL_GetError());
        Close();
        return false;
    }
    [[maybe_unused]] static int once = std::atexit(EndAtOnce);
    SDL_GL_SetSwapInterval(refreshesEach = 1);
    SDL_StopTextInput();  // else a Chinese input method takes the keys that one walks with
    return true;
}

bool Window::isOpen() {
    return context != nullptr;
}

void Window::Show() {
    if (!context) return;
    bool sleeps = SDL_IsScreenSaverEnabled();
    if (sleeps && Device::keepAwake()) SDL_DisableScreenSaver();
    if (!sleeps && !Device::keepAwake()) SDL_EnableScreenSaver();
    SDL_GL_SwapWindow(window);
}

int Window::Pace(int pictures) {
    SDL_DisplayMode display{};
    if (!context || SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &display) != 0)
        return pictures;
    int each = RefreshesEach(display.refresh_rate, pictures);
    if (each != std::exchange(refreshesEach, each)) SDL_GL_SetSwapInterval(each);
    return std::max(pictures, display.refresh_rate / each);
}

static void SetSize(int width, int height) {
    SDL_SetWindowSize(window, width, height);
    SDL_SetWindowPosition(window, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
}

static SDL_Rect Display() {
    SDL_Rect display{};
    SDL_GetDisplayBounds(SDL_GetWindowDisplayIndex(window), &display);
    return display;
}

void Window::ToggleFullScreen() {
    static int width = 0, height = 0;  // of the window before; 0: it was maximized
    if (!window) return;
    if (SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN) {
        SDL_SetWindowFullscreen(window, 0);
        return width > 0 ? SetSize(width, height) : SDL_MaximizeWindow(window);
    }
    width = height = 0;
    if (!(SDL_GetWindowFlags(window) & SDL_WINDOW_MAXIMIZED)) {
        SDL_GetWindowSize(window, &width, &height);
        SetSize(Display().w, Display().h);  // where no window manager does it
    }
    SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void Window::Resize(int width, int height) {
    if (!window) return;
    SDL_Rect display = Display();
    if (width >= display.w && height >= display.h) return ToggleFullScreen();
    SDL_Rect free = display;  // of panels
    SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &free);
    if (width >= free.w) return SDL_MaximizeWindow(window);  // as it was left
    SetSize(std::min(width, display.w), std::min(height, display.h));
}

void Window::Close() {
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    if (window) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    context = nullptr;
    window = nullptr;
}

void Window::Tell(const std::string& title, const std::string& text) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

}  // namespace Engine
