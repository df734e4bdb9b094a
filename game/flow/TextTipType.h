#pragma once

#include "engine/object/Describe.h"

// What the battle screen says is lacking.
enum class TextTipType : int { Bullet, Energy, Strength };
LAMPLIT_ENUM(TextTipType, Bullet, Energy, Strength)
