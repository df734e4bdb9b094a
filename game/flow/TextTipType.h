#pragma once

#include "engine/object/Describe.h"

// What the battle screen says is lacking.
LAMPLIT_DEFINE_ENUM(TextTipType, Bullet, Energy, Strength)
