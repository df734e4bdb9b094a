#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/math/Shapes.h"

namespace Engine {

struct Touch {
    enum class Phase { Began, Moved, Still, Ended };
    int finger = 0;
    Phase phase = Phase::Began;
    Vector2 position;  // pixels, from the lower left
    Vector2 delta;     // since the last frame, or since it came down

    static constexpr int firstForKeys = 11;
    bool isForKey() const { return finger >= firstForKeys; }  // nobody's hand: see Input::hands
};

// Fingers, keys and pads as they are in this frame. The mouse is finger 0. Scripted runs, tests and the
// desktop's controls put theirs in by the same names, with or without a window; whoever put a finger or key
// down also lifts it.
class Input {
public:
    static const std::vector<Touch>& touches();  // in the order in which they came down
    // The first finger, or where it was last; the mouse, also while nothing is pressed.
    static Vector2 pointer();

    // Names as printed on the usual keyboard: "W", "Space", "Escape", "Left Shift". On others "W" and the
    // keys around it are the same places, and the rest the same letters. A pad's buttons: "Pad A", "Pad B",
    // "Pad X", "Pad Y", "Pad LB", "Pad RB", "Pad LT", "Pad RT", "Pad LSD", "Pad RSD", "Pad View", "Pad Menu".
    // A pad that is pulled out presses "Pad Gone" once, another layout "Keys Changed". "Mouse Right", ...
    static bool isDown(const std::string& key);
    static bool wentDown(const std::string& key);
    static bool wentUp(const std::string& key);
    static std::string PrintedOn(const std::string& key);  // on this keyboard: "Z" for "W" on a French one
    static bool backPressed();                             // the device's back key; Escape on a desktop
    static bool quitRequested();
    static std::string typedText();
    static Vector2 wheelTurned();

    // -1 to 1, right and up: a pad's sticks "LSH", "LSV", "RSH", "RSV", its cross "DPadH", "DPadV", its
    // triggers "LT", "RT" and "Trigger" (the right one less the left), and the keys "Horizontal" (A, D,
    // arrows) and "Vertical" (S, W, arrows). 0 for a name that nothing answers to.
    static float Axis(const std::string& name);

    // For looking around with the mouse: it is hidden and held, is no finger, and only tells how far it was
    // moved.
    static void HoldMouse(bool held);
    static Vector2 mouseMoved();    // pixels in this frame, right and up
    static void Point(Vector2 to);  // moves the mouse there

    // Text is written: the device shows its keyboard, and letters become typed text instead of keys.
    static void Listen(bool writing);

    // Called in each frame when its keys are known and its touches are not: what puts fingers in for keys
    // does it here, so that a key acts in the frame in which it goes down. Their numbers begin with
    // Touch::firstForKeys.
    static inline std::function<void()> hands;
    static void SetFinger(int finger, Vector2 position, bool down);
    static void SetKey(const std::string& key, bool down);
    static void SetAxis(const std::string& name, float value);
    static void Type(const std::string& text);

    static void Update();  // by the frame: takes in what came since the last one
    static void Clear();
};

}  // namespace Engine
