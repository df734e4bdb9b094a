#pragma once

// What the result screens tell of the level that just ended. The battle systems of the player and the
// monsters write it when the result is known.
struct PlayedRun {
    int pills = 0, shots = 0, deaths = 0, kills = 0;
    static PlayedRun last;
};
inline PlayedRun PlayedRun::last;
