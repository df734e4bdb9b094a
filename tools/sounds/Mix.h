#pragma once

#include "Makers.h"

namespace Engine {

// Plays all layers of a recipe together. Gives its channels side by side, ready to be written.
Samples Mix(const Recipe& recipe, const std::map<std::string, Body>& bodies);

// How loud each layer is by itself at its loudest, before the whole gets its loudness: whoever is 15 below
// another can't be heard beside it.
std::vector<float> LoudnessOfLayers(const Recipe& recipe, const std::map<std::string, Body>& bodies);

}  // namespace Engine
