#pragma once

#include <string>

namespace Engine {

// A pad that isn't there, but that the system takes for a real one, with or without a window: what a script
// does with it comes all the way that a hand's presses come.
class VirtualPad {
public:
    // Buttons and triggers by what is printed on them, "A", "RT", "Up", from 0 to 1; sticks as Input::Axis
    // names them, "LSV", from -1 to 1. It is plugged in with the first call.
    static void Set(const std::string& part, float value);
};

}  // namespace Engine
