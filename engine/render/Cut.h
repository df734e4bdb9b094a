#pragma once

#include "engine/asset/Mesh.h"

namespace Engine {

// Wide scenery in parts of so many metres: each is drawn as fine as its distance needs.
std::vector<Pin<Mesh>> CutUp(const Mesh& mesh, float size);

}  // namespace Engine
