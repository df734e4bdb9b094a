#include "engine/input/Pads.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>
#include <vector>

#include "engine/input/Devices.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"

namespace Engine {

namespace {

std::vector<SDL_GameController*> pads;
SDL_JoystickID padInUse = -1;  // whose gyroscope counts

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

float AxisOf(SDL_GameController* pad, const std::string& name) {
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

}  // namespace

void Pads::Open() {
    if (!SDL_WasInit(SDL_INIT_GAMECONTROLLER)) SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
}

void Pads::Take(const SDL_Event& event) {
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

float Pads::Axis(const std::string& name) {
    float furthest = 0;
    for (auto* pad : pads)
        if (float value = AxisOf(pad, name); std::abs(value) > std::abs(furthest)) furthest = value;
    return furthest;
}

void Pads::Clear() {
    if (SDL_WasInit(SDL_INIT_GAMECONTROLLER))
        for (auto* pad : pads) SDL_GameControllerClose(pad);
    pads.clear();
    UsePad(-1);
}

}  // namespace Engine
