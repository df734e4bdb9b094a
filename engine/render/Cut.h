#pragma once

#include "engine/asset/Mesh.h"

namespace Engine {

// Wide scenery in parts of so many metres: each is lit by the lamps that are near it.
std::vector<Pin<Mesh>> CutUp(const Mesh& mesh, float size);

}  // namespace Engine
