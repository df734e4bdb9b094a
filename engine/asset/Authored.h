#pragma once

#include <filesystem>
#include <string>

#include "engine/object/Json.h"

namespace Engine {

// What people write: comments are welcome, and a fault tells its line and what would be right.
Json ParseAuthored(const std::string& text);
Json ReadAuthored(const std::filesystem::path& file);  // which faults name, too

}  // namespace Engine
