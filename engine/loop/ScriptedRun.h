#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/math/Vector.h"

namespace Engine {

// Plays the game by a script, one step a line, the same with and without a window:
//   wait SECONDS              until CONDITION [SECONDS]    expect CONDITION
//   tap NAME                  drag NAME DX DY SECONDS      press KEY       hold KEY [+ KEY] SECONDS
//   write TEXT                look RIGHT DOWN              picture NAME    state
//   pad BUTTON                pad PART VALUE (it stays so: pad LSV 1, pad RT 0; see VirtualPad)
//   do ACTION ARGUMENTS       play SCRIPT (that lies beside this one)
//   film NAME                 NAME-0001 and so on, of each frame from now on; without a name no more
// and those that rooms add: State::AddStep
// A step that fails names its line and ends the run.
class ScriptedRun {
public:
    void Read(const std::string& file);
    // Goes on before each frame. False when the script is over.
    bool Update(float seconds);
    // The game has ended by itself: it fails when there was more to do.
    void EndEarly();
    bool failed() const { return hasFailed; }
    // It ends with a wait, and that has begun.
    bool leavesTheGame() const { return goingOn && next == steps.size() && steps.back().verb == "wait"; }
    // Where a finger meets an element. Raises std::runtime_error when none does.
    static Vector2 PlaceOf(const std::string& name);
    // What was drawn last. Gives its file; raises std::runtime_error when that can't be written.
    static std::string SavePicture(const std::string& name);

private:
    struct Step {
        std::string file;
        int line;
        std::string verb, rest;
    };
    void Begin(const Step& step);
    void Fail(const Step& step, const std::string& why);
    void Tap(const std::string& name);
    void Drag(const std::string& words);
    void Hold(const std::string& keys, float seconds);
    void PressPad(const std::string& button);

    std::vector<Step> steps;
    size_t next = 0;
    double clock = 0;               // seconds of the run
    std::function<bool()> goingOn;  // the step that is still under way
    bool hasFailed = false, reading = false;
    std::string film;  // that is being shot
    int filmed = 0;
};

}  // namespace Engine
