#pragma once

#include <string>

union SDL_Event;

namespace Engine {

// Private to this room: all pads that are plugged in. Any of them plays.
class Pads {
public:
    static void Open();
    static void Take(const SDL_Event& event);
    static float Axis(const std::string& name);  // of whichever is pushed furthest
    static void Clear();
};

}  // namespace Engine
