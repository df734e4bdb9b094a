#pragma once

#include "Makers.h"

namespace Engine {

// Plays all layers of a recipe together. Gives its channels side by side, ready to be written.
Samples Mix(const Recipe& recipe, const std::map<std::string, Body>& bodies);

}  // namespace Engine
