#pragma once

#include <filesystem>

namespace Engine {

// Where this player's progress lives: the user's data folder (XDG), unless --data names another.
class Storage {
public:
    static const std::filesystem::path& folder();  // exists
    static void SetFolder(std::filesystem::path folder);
    static std::filesystem::path cache();  // for what can be made again; need not exist
    // Takes a folder (empty: the player's) for this process alone, until it ends: two games that save into
    // one would spoil it. False when another has it.
    static bool Claim(const std::filesystem::path& folder);
};

}  // namespace Engine
