#pragma once

#include "engine/object/Reader.h"

namespace Engine {

// Whoever is called by content must be known to some class: a slip in a name is told when it is read.
void CheckOperation(Reader& reader, const std::string& name);

}  // namespace Engine
