#pragma once

#include <optional>
#include <string>
#include <vector>

namespace Module {

// A text that may be missing, which is something else than empty.
using OptionalText = std::optional<std::string>;

// One entry of a save file.
struct SaveFileInfo {
    OptionalText group, key, value;
    bool operator==(const SaveFileInfo&) const = default;
};

// A save file's whole content: a list of the entries as JSON in ASCII, enciphered. Reading raises a
// std::exception for anything else.
std::string WriteSaveFile(const std::vector<SaveFileInfo>& entries, const std::string& key);
std::vector<SaveFileInfo> ReadSaveFile(std::string content, const std::string& key);

}  // namespace Module
