#pragma once

#include "Makers.h"

namespace Engine {

// The notes of a layer in a sound of this length. Raises std::runtime_error for a tune that can't be read.
std::vector<Note> NotesOf(const Layer& layer, const Recipe& recipe);

// A tune with its phrases put in.
std::string WriteOut(const std::string& tune, const std::map<std::string, std::string>& phrases,
                     int depth = 0);

}  // namespace Engine
