#include "engine/input/Devices.h"

#include <SDL.h>

#include <cmath>
#include <map>
#include <optional>

#include "engine/input/Input.h"
#include "engine/input/Keyboard.h"
#include "engine/input/Pads.h"
#include "engine/object/World.h"
#include "engine/platform/Screen.h"

namespace Engine {

namespace {

std::map<SDL_FingerID, int> numbers;  // of the fingers on the screen, from 1: 0 is the mouse
bool mouseHeld = false;               // for looking around
bool mousePresses = false;            // a finger
std::optional<Vector2> wanted;        // where it was put while it was held
bool isAway = false;                  // another window has the keys

const std::map<int, const char*> mouseKeys = {
    {SDL_BUTTON_LEFT, "Mouse Left"}, {SDL_BUTTON_MIDDLE, "Mouse Middle"}, {SDL_BUTTON_RIGHT, "Mouse Right"}};

// SDL counts from the top left.
Vector2 FromTop(float x, float y) {
    return {x, float(Screen::height()) - y};
}

// A key whose letter isn't Latin also has that of its place.
std::string Print(SDL_Keycode letter, SDL_Scancode place) {
    constexpr SDL_Keycode latin = 0x250;  // ends before this one
    bool isForeign = letter >= latin && !(letter & SDLK_SCANCODE_MASK);
    return isForeign ? SDL_GetScancodeName(place) : SDL_GetKeyName(letter);
}

std::string PrintedAt(const std::string& place) {
    SDL_Scancode code = SDL_GetScancodeFromName(place.c_str());
    return Print(SDL_GetKeyFromScancode(code), code);
}

int NumberOf(SDL_FingerID id) {
    auto [entry, isNew] = numbers.try_emplace(id, 0);
    if (isNew)
        for (int number = 1; !entry->second; number++)
            if (std::none_of(numbers.begin(), numbers.end(), [&](auto& one) { return one.second == number; }))
                entry->second = number;
    return entry->second;
}

void TakeMouse(const SDL_MouseButtonEvent& button) {
    if (button.which == SDL_TOUCH_MOUSEID) return;
    bool down = button.type == SDL_MOUSEBUTTONDOWN;
    if (button.button == SDL_BUTTON_LEFT && (down ? !mouseHeld : mousePresses)) {
        mousePresses = down;
        Devices::Finger(0, FromTop(float(button.x), float(button.y)), down);
    }
    if (auto name = mouseKeys.find(button.button); name != mouseKeys.end()) Devices::Key(name->second, down);
}

void TakeWindow(const SDL_WindowEvent& window) {
    switch (window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            Screen::SetSize(window.data1, window.data2);
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            Devices::LiftAll();
            mousePresses = false;
            [[fallthrough]];
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            isAway = window.event == SDL_WINDOWEVENT_FOCUS_LOST;
            World::Notify([focused = window.event == SDL_WINDOWEVENT_FOCUS_GAINED](Component& component) {
                component.OnApplicationFocus(focused);
            });
            break;
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_RESTORED:
            World::Notify([paused = window.event == SDL_WINDOWEVENT_MINIMIZED](Component& component) {
                component.OnApplicationPause(paused);
            });
            break;
        default:
            break;
    }
}

void TakeMove(const SDL_MouseMotionEvent& move) {
    if (move.which == SDL_TOUCH_MOUSEID || (mouseHeld && isAway)) return;
    Devices::Move({float(move.xrel), -float(move.yrel)});
    if (mouseHeld) return;
    Vector2 at = FromTop(float(move.x), float(move.y));
    Devices::Point(at);
    if (mousePresses) Devices::Finger(0, at, true);
}

void TakeFinger(const SDL_TouchFingerEvent& finger) {
    bool isUp = finger.type == SDL_FINGERUP;
    Devices::Finger(NumberOf(finger.fingerId),
                    FromTop(finger.x * float(Screen::width()), finger.y * float(Screen::height())), !isUp);
    if (isUp) numbers.erase(finger.fingerId);
}

// Only keys that edit repeat while they are held.
void TakeKey(const SDL_KeyboardEvent& key) {
    SDL_Keycode code = key.keysym.sym;
    if (key.repeat && code != SDLK_BACKSPACE && code != SDLK_LEFT && code != SDLK_RIGHT) return;
    SDL_Scancode place = key.keysym.scancode;
    Devices::Key(Keyboard::NameOf(SDL_GetScancodeName(place), Print(code, place), PrintedAt),
                 key.type == SDL_KEYDOWN);
}

void Take(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:
            return Devices::Quit();
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            return TakeMouse(event.button);
        case SDL_MOUSEMOTION:
            return TakeMove(event.motion);
        case SDL_MOUSEWHEEL:
            return Devices::Turn({float(event.wheel.x), float(event.wheel.y)});
        case SDL_FINGERDOWN:
        case SDL_FINGERUP:
        case SDL_FINGERMOTION:
            return TakeFinger(event.tfinger);
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            return TakeKey(event.key);
        case SDL_KEYMAPCHANGED:
            for (bool down : {true, false}) Devices::Key("Keys Changed", down);
            return;
        case SDL_TEXTINPUT:
            return Input::Type(event.text.text);
        case SDL_WINDOWEVENT:
            return TakeWindow(event.window);
        default:
            return Pads::Take(event);
    }
}

}  // namespace

void Devices::Poll() {
    if (!SDL_WasInit(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER)) return;
    Pads::Open();
    SDL_Event event;
    while (SDL_PollEvent(&event)) Take(event);
}

void Devices::Clear() {
    Pads::Clear();
    numbers.clear();
    mouseHeld = mousePresses = isAway = false;
    wanted.reset();
}

std::string Devices::PrintedOn(const std::string& key) {
    return SDL_WasInit(SDL_INIT_VIDEO) ? Keyboard::PrintedOn(key, PrintedAt) : key;
}

void Devices::HoldMouse(bool held) {
    if (std::exchange(mouseHeld, held) == held) return;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetRelativeMouseMode(held ? SDL_TRUE : SDL_FALSE);
    // It comes back where one looks for it, or where it was put meanwhile.
    Vector2 middle{float(Screen::width()) / 2, float(Screen::height()) / 2};
    if (auto place = std::exchange(wanted, std::nullopt); !held) Warp(place.value_or(middle));
    if (held || !SDL_WasInit(SDL_INIT_VIDEO)) return;
    SDL_PumpEvents();  // that it came there was no hand's doing
    SDL_FlushEvent(SDL_MOUSEMOTION);
}

void Devices::Warp(Vector2 to) {
    if (mouseHeld) wanted = to;
    Point(to);
    if (auto* window = SDL_WasInit(SDL_INIT_VIDEO) ? SDL_GetKeyboardFocus() : nullptr)
        SDL_WarpMouseInWindow(window, int(std::lround(to.x)), Screen::height() - int(std::lround(to.y)));
}

void Devices::Listen(bool writing) {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    if (writing)
        SDL_StartTextInput();
    else
        SDL_StopTextInput();
}

}  // namespace Engine
