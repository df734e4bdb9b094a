#pragma once

#include <string>

// What the result screens tell of the level that just ended. The battle systems of the player and the
// monsters write it when the result is known.
struct PlayedRun {
    int pills = 0, shots = 0, deaths = 0, kills = 0;
    std::string ending{};  // key of what the player has brought about; empty: nothing to tell
    static PlayedRun last;
};
inline PlayedRun PlayedRun::last;
