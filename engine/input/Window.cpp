#include "engine/input/Window.h"

#include <SDL.h>
#include <dlfcn.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <utility>

#include "engine/object/Log.h"
#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"

namespace Engine {

static SDL_Window* window = nullptr;
static SDL_GLContext context = nullptr;
static int refreshesEach = 1;  // of the display, for a picture
static bool isLost = false;    // the window has gone away, maybe with its display

// When the display goes away, its library may end the program in the middle of a frame. The save thread,
// begun later than this, has finished by now; all else can't be taken apart any more.
static void EndAtOnce() {
    if (context) std::_Exit(EXIT_FAILURE);
}

// As by the window's cross: the game saves.
static void EndWithoutWindow() {
    isLost = true;
    SDL_Event event{.type = SDL_QUIT};
    SDL_PushEvent(&event);
}

// Left to itself, X's library ends the program at whatever the display refuses: also what a broken driver
// asks for while the window opens, and nobody would be told why there is no game.
static void SurviveRefusals() {
    struct Refusal {  // as the library tells it
        int type;
        void* display;
        unsigned long thing, number;
        unsigned char error, request, part;
    };
    using Handler = int (*)(void* display, Refusal* refusal);
    void* library = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);
    auto onRefusal =
        library ? reinterpret_cast<Handler (*)(Handler)>(dlsym(library, "XSetErrorHandler")) : nullptr;
    if (!onRefusal) return;
    onRefusal([](void*, Refusal* refusal) {
        Log::Warning("the display refused request ", int(refusal->request), ".", int(refusal->part),
                     " with error ", int(refusal->error));
        if (!context || !refusal->thing) return 0;
        auto own = reinterpret_cast<unsigned long (*)()>(SDL_GL_GetProcAddress("glXGetCurrentDrawable"));
        if (own && refusal->thing == own()) EndWithoutWindow();
        return 0;
    });
}

// Where its library lets the game live on without a display, it ends by itself. What a driver still waits for
// never comes.
static void SurviveDisplay() {
    auto display = reinterpret_cast<void* (*)()>(SDL_GL_GetProcAddress("glXGetCurrentDisplay"));
    void* library = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);
    if (!display || !display() || !library) return;
    using Handler = void (*)(void* display, void* data);
    auto onLoss = reinterpret_cast<void (*)(int (*)(void*))>(dlsym(library, "XSetIOErrorHandler"));
    auto instead =
        reinterpret_cast<void (*)(void*, Handler, void*)>(dlsym(library, "XSetIOErrorExitHandler"));
    if (!onLoss || !instead) return;
    onLoss([](void*) { return 0; });
    auto quit = [](void*, void*) {
        EndWithoutWindow();
        alarm(10);
    };
    instead(display(), quit, nullptr);
}

bool Window::Open(const std::string& title, int width, int height) {
    // The renderer draws by GLX alone; under Wayland it has that by Xwayland.
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "x11", SDL_HINT_OVERRIDE);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        Log::Warning("there is no X display (", SDL_GetError(), "); under Wayland Xwayland brings one");
        return false;
    }
    SurviveRefusals();
    // Who closes the terminal closes the game, as by the window's cross: SDL asks it to end for SIGTERM.
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_Rect free{0, 0, width, height};
    SDL_GetDisplayUsableBounds(0, &free);
    float part = std::min({1.0f, float(free.w) / float(width), float(free.h) / float(height)});
    Screen::SetSize(width = int(float(width) * part), height = int(float(height) * part));
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
    context = window ? SDL_GL_CreateContext(window) : nullptr;
    if (!context) {
        Log::Error("the window could not be opened: ", SDL_GetError());
        Close();
        return false;
    }
    [[maybe_unused]] static int once = std::atexit(EndAtOnce);
    SurviveDisplay();
    SDL_GL_SetSwapInterval(refreshesEach = 1);
    SDL_StopTextInput();  // else a Chinese input method takes the keys that one walks with
    return true;
}

bool Window::isOpen() {
    return context != nullptr;
}

void Window::Show() {
    if (!context || isLost) return;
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

bool Window::isSeen() {
    return window && !isLost && !(SDL_GetWindowFlags(window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN));
}

WindowSpan Window::span() {
    auto flags = window ? SDL_GetWindowFlags(window) : 0;
    return flags & SDL_WINDOW_FULLSCREEN  ? WindowSpan::FullScreen
           : flags & SDL_WINDOW_MAXIMIZED ? WindowSpan::Maximized
                                          : WindowSpan::OwnSize;
}

void Window::ToggleFullScreen() {
    static WindowSpan before = WindowSpan::OwnSize;
    static int width = 0, height = 0;
    if (!window) return;
    if (span() == WindowSpan::FullScreen) {
        SDL_SetWindowFullscreen(window, 0);
        return before == WindowSpan::Maximized ? SDL_MaximizeWindow(window) : SetSize(width, height);
    }
    before = span();
    SDL_GetWindowSize(window, &width, &height);
    if (before == WindowSpan::OwnSize) SetSize(Display().w, Display().h);  // where no window manager does it
    SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void Window::Restore(int width, int height, std::optional<WindowSpan> span) {
    if (!window) return;
    SDL_Rect display = Display(), free = display;  // of panels
    SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &free);
    if (!span)
        span = width >= display.w && height >= display.h ? WindowSpan::FullScreen
               : width >= free.w                         ? WindowSpan::Maximized
                                                         : WindowSpan::OwnSize;
    if (span == WindowSpan::FullScreen) return ToggleFullScreen();
    if (span == WindowSpan::Maximized) return SDL_MaximizeWindow(window);
    SetSize(std::min(width, free.w), std::min(height, free.h));
}

void Window::Close() {
    if (isLost) return;  // nobody would answer
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    if (window) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    context = nullptr;
    window = nullptr;
}

void Window::Tell(const std::string& title, const std::string& text) {
    if (SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr) != 0)
        Log::Error(text);  // the system may lack a font
}

}  // namespace Engine
