#pragma once

#include <string>
#include <vector>

#include "engine/math/Shapes.h"

namespace Engine {

struct Touch {
    enum class Phase { Began, Moved, Still, Ended };
    int finger = 0;
    Phase phase = Phase::Began;
    Vector2 position;  // pixels, from the lower left
    Vector2 delta;     // since the last frame
};

// Fingers and keys as they are in this frame. The mouse is finger 0. Scripted runs and tests put theirs in by the
// same names, with or without a window.
class Input {
public:
    static const std::vector<Touch>& touches();
    static Vector2 pointer();  // the primary pointer, also while nothing is pressed

    // Names as printed on the key: "W", "Space", "Escape", "Left Shift".
    static bool isDown(const std::string& key);
    static bool wentDown(const std::string& key);
    static bool wentUp(const std::string& key);
    static bool backPressed();  // the device's back key; Escape on a desktop
    static bool quitRequested();
    static std::string typedText();
    static Vector2 wheelTurned();

    // Text is written: the device shows its keyboard, and letters become typed text.
    static void Listen(bool writing);

    static void SetFinger(int finger, Vector2 position, bool down);
    static void SetKey(const std::string& key, bool down);
    static void Type(const std::string& text);

    static void Update();  // by the frame: takes in what came since the last one
    static void Clear();
};

}  // namespace Engine
