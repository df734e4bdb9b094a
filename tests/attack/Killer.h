#pragma once

#include <filesystem>
#include <string>
#include <vector>

// Starts a program and kills it just before the change of its folder that has this number, from 1; with 0 it
// lives to its end. A change is anything that the program asks the system to do to a file in there.
struct Life {
    int changes = 0;  // that were made or, for the last one, prevented
    bool wasKilled = false;
    int result = 0;  // of a program that ended by itself
};
// The disk is full for so many changes, from this one on.
struct FullDisk {
    int from = 0, changes = 0;
    int slowness = 0;  // so many milliseconds more for each time that the disk is waited for
};
Life Live(const std::vector<std::string>& command, const std::filesystem::path& folder,
          const std::filesystem::path& output, int killBefore, FullDisk full = {});
