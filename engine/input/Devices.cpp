#include "engine/input/Devices.h"

#include <SDL.h>

#include <cmath>
#include <map>
#include <optional>

#include "engine/input/Input.h"
#include "engine/input/Keyboard.h"
#include "engine/object/World.h"
#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"

namespace Engine {

namespace {

std::map<SDL_FingerID, int> numbers;    // of the fingers on the screen, from 1: 0 is the mouse
std::vector<SDL_GameController*> pads;  // any of them plays
SDL_JoystickID padInUse = -1;           // whose gyroscope counts
bool mouseHeld = false;                 // for looking around
bool mousePresses = false;              // a finger
std::optional<Vector2> wanted;          // where it was put while it was held
bool isAway = false;                    // another window has the keys

const std::map<int, const char*> padKeys = {{SDL_CONTROLLER_BUTTON_A, "Pad A"},
                                            {SDL_CONTROLLER_BUTTON_B, "Pad B"},
                                            {SDL_CONTROLLER_BUTTON_X, "Pad X"},
                                            {SDL_CONTROLLER_BUTTON_Y, "Pad Y"},
                                            {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, "Pad LB"},
                                            {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, "Pad RB"},
                                            {SDL_CONTROLLER_BUTTON_LEFTSTICK, "Pad LSD"},
                                            {SDL_CONTROLLER_BUTTON_RIGHTSTICK, "Pad RSD"},
                                            {SDL_CONTROLLER_BUTTON_BACK, "Pad View"},
                                            {SDL_CONTROLLER_BUTTON_START, "Pad Menu"}};
constexpr int pulled = 12000;  // of 32767: so far a trigger is a key that is down, and a pad is in use
const std::map<int, const char*> triggers = {{SDL_CONTROLLER_AXIS_TRIGGERLEFT, "Pad LT"},
                                             {SDL_CONTROLLER_AXIS_TRIGGERRIGHT, "Pad RT"}};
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

SDL_JoystickID IdOf(SDL_GameController* pad) {
    return SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(pad));
}

void UsePad(SDL_JoystickID id) {
    if (std::exchange(padInUse, id) == id) return;
    auto* pad = id < 0 ? nullptr : SDL_GameControllerFromInstanceID(id);
    pad&& SDL_GameControllerHasSensor(pad, SDL_SENSOR_GYRO) ? Device::SetGyroscopeRate({})
                                                            : Device::ForgetGyroscope();
}

void OpenPad(int index) {
    auto* pad = SDL_GameControllerOpen(index);
    if (!pad) return;
    pads.push_back(pad);
    SDL_GameControllerSetSensorEnabled(pad, SDL_SENSOR_GYRO, SDL_TRUE);  // most have none
    if (pads.size() == 1) UsePad(IdOf(pad));
}

void ClosePad(SDL_JoystickID id) {
    std::erase_if(pads, [id](SDL_GameController* pad) {
        if (IdOf(pad) != id) return false;
        SDL_GameControllerClose(pad);
        return true;
    });
    if (id == padInUse) UsePad(pads.empty() ? -1 : IdOf(pads.front()));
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

void TakePad(const SDL_Event& event) {
    switch (event.type) {
        case SDL_CONTROLLERDEVICEADDED:
            OpenPad(event.cdevice.which);
            break;
        case SDL_CONTROLLERDEVICEREMOVED:
            ClosePad(event.cdevice.which);
            for (bool down : {true, false}) Devices::Key("Pad Gone", down);
            break;
        case SDL_CONTROLLERSENSORUPDATE:
            if (event.csensor.which == padInUse && event.csensor.sensor == SDL_SENSOR_GYRO)
                Device::SetGyroscopeRate(
                    {event.csensor.data[0], event.csensor.data[1], event.csensor.data[2]});
            break;
        case SDL_CONTROLLERBUTTONDOWN:
            UsePad(event.cbutton.which);
            [[fallthrough]];
        case SDL_CONTROLLERBUTTONUP:
            if (auto name = padKeys.find(event.cbutton.button); name != padKeys.end())
                Devices::Key(name->second, event.type == SDL_CONTROLLERBUTTONDOWN);
            break;
        case SDL_CONTROLLERAXISMOTION:
            if (std::abs(event.caxis.value) > pulled) UsePad(event.caxis.which);
            if (auto name = triggers.find(event.caxis.axis); name != triggers.end())
                if (bool down = event.caxis.value > pulled; down != Input::isDown(name->second))
                    Devices::Key(name->second, down);
            break;
        default:
            break;
    }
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
            return TakePad(event);
    }
}

}  // namespace

void Devices::Poll() {
    if (!SDL_WasInit(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER)) return;
    if (!SDL_WasInit(SDL_INIT_GAMECONTROLLER)) SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
    SDL_Event event;
    while (SDL_PollEvent(&event)) Take(event);
}

static float AxisOf(SDL_GameController* pad, const std::string& name) {
    static const std::map<std::string, SDL_GameControllerAxis> sticks = {
        {"LSH", SDL_CONTROLLER_AXIS_LEFTX},      {"LSV", SDL_CONTROLLER_AXIS_LEFTY},
        {"RSH", SDL_CONTROLLER_AXIS_RIGHTX},     {"RSV", SDL_CONTROLLER_AXIS_RIGHTY},
        {"LT", SDL_CONTROLLER_AXIS_TRIGGERLEFT}, {"RT", SDL_CONTROLLER_AXIS_TRIGGERRIGHT}};
    if (auto stick = sticks.find(name); stick != sticks.end()) {
        float value = float(SDL_GameControllerGetAxis(pad, stick->second)) / 32767;
        if (name.back() == 'V') value = -value;  // up is positive
        constexpr float rest = 0.15f;            // a stick never rests exactly in its middle
        return std::abs(value) < rest
                   ? 0
                   : std::clamp((value - std::copysign(rest, value)) / (1 - rest), -1.0f, 1.0f);
    }
    auto pressed = [pad](SDL_GameControllerButton button) {
        return float(SDL_GameControllerGetButton(pad, button));
    };
    if (name == "Trigger") return AxisOf(pad, "RT") - AxisOf(pad, "LT");
    if (name == "DPadH")
        return pressed(SDL_CONTROLLER_BUTTON_DPAD_RIGHT) - pressed(SDL_CONTROLLER_BUTTON_DPAD_LEFT);
    if (name == "DPadV")
        return pressed(SDL_CONTROLLER_BUTTON_DPAD_UP) - pressed(SDL_CONTROLLER_BUTTON_DPAD_DOWN);
    return 0;
}

float Devices::Axis(const std::string& name) {
    float furthest = 0;
    for (auto* pad : pads)
        if (float value = AxisOf(pad, name); std::abs(value) > std::abs(furthest)) furthest = value;
    return furthest;
}

void Devices::Clear() {
    if (SDL_WasInit(SDL_INIT_GAMECONTROLLER))
        for (auto* pad : pads) SDL_GameControllerClose(pad);
    pads.clear();
    UsePad(-1);
    numbers.clear();
    mouseHeld = mousePresses = isAway = false;
    wanted.reset();
}

std::string Input::PrintedOn(const std::string& key) {
    return SDL_WasInit(SDL_INIT_VIDEO) ? Keyboard::PrintedOn(key, PrintedAt) : key;
}

void Input::HoldMouse(bool held) {
    if (std::exchange(mouseHeld, held) == held) return;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetRelativeMouseMode(held ? SDL_TRUE : SDL_FALSE);
    // It comes back where one looks for it, or where it was put meanwhile.
    Vector2 middle{float(Screen::width()) / 2, float(Screen::height()) / 2};
    if (auto place = std::exchange(wanted, std::nullopt); !held) Point(place.value_or(middle));
    if (held || !SDL_WasInit(SDL_INIT_VIDEO)) return;
    SDL_PumpEvents();  // that it came there was no hand's doing
    SDL_FlushEvent(SDL_MOUSEMOTION);
}

void Input::Point(Vector2 to) {
    if (mouseHeld) wanted = to;
    Devices::Point(to);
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
