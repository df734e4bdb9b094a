#pragma once

#include "engine/math/Scalar.h"

// How full a gauge is; one that can't hold anything is empty.
inline float PartOf(float value, float most) {
    return most > 0 ? Clamp01(value / most) : 0;
}
