#include "engine/input/VirtualPad.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace Engine {

// In the order in which the system counts them.
static const std::string padButtons[] = {"A",   "B",  "X",  "Y",  "View", "Guide", "Menu", "LSD",
                                         "RSD", "LB", "RB", "Up", "Down", "Left",  "Right"};
static const std::string padAxes[] = {"LSH", "LSV", "RSH", "RSV", "LT", "RT"};
static constexpr int firstTrigger = 4;

static SDL_Joystick* PluggedIn() {
    static SDL_JoystickID id = -1;
    if (auto* pad = SDL_WasInit(SDL_INIT_JOYSTICK) ? SDL_JoystickFromInstanceID(id) : nullptr) return pad;
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");  // no hand is on the window
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
    SDL_VirtualJoystickDesc what{};
    what.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
    what.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
    what.naxes = std::size(padAxes), what.nbuttons = std::size(padButtons);
    int index = SDL_JoystickAttachVirtualEx(&what);
    // Open before the game hears of it, so that the first press counts.
    auto* pad = index < 0 ? nullptr : SDL_GameControllerGetJoystick(SDL_GameControllerOpen(index));
    if (!pad) throw std::runtime_error(std::string("no pad: ") + SDL_GetError());
    id = SDL_JoystickInstanceID(pad);
    for (int trigger : {firstTrigger, firstTrigger + 1})
        SDL_JoystickSetVirtualAxis(pad, trigger, SDL_MIN_SINT16);
    return pad;
}

void VirtualPad::Set(const std::string& part, float value) {
    auto* pad = PluggedIn();
    auto* button = std::find(std::begin(padButtons), std::end(padButtons), part);
    if (button != std::end(padButtons)) {
        SDL_JoystickSetVirtualButton(pad, int(button - padButtons), value > 0);
        return;
    }
    int axis = int(std::find(std::begin(padAxes), std::end(padAxes), part) - padAxes);
    if (axis == std::size(padAxes)) throw std::runtime_error("a pad has no " + part);
    if (axis >= firstTrigger) value = value * 2 - 1;
    if (part.back() == 'V') value = -value;  // the system counts down
    SDL_JoystickSetVirtualAxis(pad, axis,
                               Sint16(std::lround(std::clamp(value, -1.0f, 1.0f) * SDL_MAX_SINT16)));
}

}  // namespace Engine
