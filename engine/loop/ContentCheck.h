#pragma once

#include <string>

namespace Engine {

// Loads every asset whose address begins so, and instantiates every template: broken content is found before
// players find it. Raises std::runtime_error when a line at error level was written. Scripts say "do
// CheckContent Kit/".
void CheckContent(const std::string& folder);

}  // namespace Engine
