#pragma once

#include <vector>

#include "engine/math/Shapes.h"

// From feet to head, and as wide as shoulders, of everybody who could strike him now, or be struck: where
// they are seen, from the middle of the screen.
std::vector<Engine::Rect> SeenFighters();
