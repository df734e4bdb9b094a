#pragma once

#include <optional>

#include "engine/math/Vector.h"

namespace Crossings {

using Engine::Vector3;

// Metres on foot, through doors that aren't locked; absent when no way leads there.
std::optional<float> Walk(const Vector3& from, const Vector3& to);

// What takes the player over where no way leads to the goal on foot: whatever he uses for a scene that ends
// elsewhere, like a boat or a well. Absent when he can walk, or when nothing here brings him nearer.
std::optional<Vector3> Toward(const Vector3& from, const Vector3& goal);

}  // namespace Crossings
