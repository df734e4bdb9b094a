#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace Engine {

// How the game was started. Every option of the command line is declared once, in Options.cpp.
struct Options {
    bool help = false, headless = false, mute = false, developer = false;
    std::string script, data, profile, scene, hear;
    float seconds = 0;  // of game, then quit; 0: until the player quits
    float frames = 0;   // a second, uneven ones; 0: of a script they are all alike
    std::optional<uint64_t> seed;
    int width = 1280, height = 720;
    bool isSized = false;  // asked for; else the window is as large as it was left

    // Raises std::runtime_error with a text for the player.
    static Options Parse(int count, char** words);
    static std::string Help();
};

}  // namespace Engine
