#pragma once

#include <string>

#include "engine/math/Vector.h"

namespace Engine {

// Private to this room: what hands really do, taken from the system and given to Input.
class Devices {
public:
    static void Poll();
    static std::string PrintedOn(const std::string& key);
    static void HoldMouse(bool held);
    static void Warp(Vector2 to);  // the mouse
    static void Listen(bool writing);
    static void Clear();

    // To Input. Real fingers and keys are kept apart from those that scripts and controls put in.
    static void Finger(int id, Vector2 position, bool down, bool isReal = true);
    static void Key(const std::string& key, bool down, bool isReal = true);
    static void LiftAll();  // the real ones: nobody tells of them while another window is in front
    static void Point(Vector2 position);
    static void Move(Vector2 way);
    static void Turn(Vector2 way);
    static void Quit();
};

}  // namespace Engine
