#pragma once

#include <nlohmann/json.hpp>

namespace Engine {

// Members keep their order: people read what we write, and some files are compared byte by byte.
using Json = nlohmann::ordered_json;

}  // namespace Engine
