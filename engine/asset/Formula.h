#pragma once

#include <string>

#include "engine/object/Reader.h"

namespace Engine {

// The value of "width * 0.5 + 0.1" with the given names. Raises std::runtime_error on a fault.
double Evaluate(const std::string& formula, const Json& names);

// Puts parameters into the members of an object: "$name" becomes the parameter itself, "=formula" the number
// it gives. A member for which there is none is a fault, and left out.
Json WithParameters(Reader& reader, const Json& json, const Json& names);

}  // namespace Engine
