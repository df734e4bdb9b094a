#include "game/player/input/PadInputLogger.h"

#include <cstdio>

#include "engine/input/Input.h"
#include "engine/math/Vector.h"
#include "engine/object/Log.h"

using namespace Engine;

static void TellAxis(const char* label, Vector3 way) {
    if (way.SquaredLength() == 0) return;
    char text[48];
    std::snprintf(text, sizeof text, "(%.2f, %.2f, %.2f)", way.x, way.y, way.z);
    Log::Info(label, text);
}

void PadInputLogger::OnFrame() {
    TellAxis("Left Axis:", {Input::Axis("LSH"), 0, Input::Axis("LSV")});
    TellAxis("Right Axis:", {Input::Axis("RSV"), Input::Axis("RSH"), 0});
    TellAxis("DPad Axis:", {Input::Axis("DPadH"), 0, Input::Axis("DPadV")});
    for (auto& [name, label] : {std::pair{"LT", "Joystick LT Down:"},
                                {"RT", "Joystick RT Down:"},
                                {"Trigger", "Joystick Trigger Down:"}})
        if (float value = Input::Axis(name); value != 0) Log::Info(label, value);
    for (auto& [name, label] : {std::pair{"Pad LSD", "Joystick Left Axis Down"},
                                {"Pad RSD", "Right Left Axis Down"},
                                {"Pad A", "Joystick A Down"},
                                {"Pad B", "Joystick B Down"},
                                {"Pad X", "Joystick X Down"},
                                {"Pad Y", "Joystick Y Down"},
                                {"Pad LB", "Joystick LB Down"},
                                {"Pad RB", "Joystick RB Down"},
                                {"Pad View", "Joystick View Down"},
                                {"Pad Menu", "Joystick Menu Down"}})
        if (Input::wentDown(name)) Log::Info(label);
}
