#pragma once

#include <string>

#include "engine/object/Json.h"

namespace Engine {

// The value of "width * 0.5 + 0.1" with the given names. Raises std::runtime_error on a fault.
double Evaluate(const std::string& formula, const Json& names);

// Puts parameters in: "$name" becomes the parameter itself, "=formula" the number it gives.
Json WithParameters(const Json& json, const Json& names);

}  // namespace Engine
