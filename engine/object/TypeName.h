#pragma once

#include <string>
#include <typeinfo>

namespace Engine {

// "Engine::Vector3", for messages.
std::string TypeName(const char* mangled);
inline std::string TypeName(const std::type_info& type) {
    return TypeName(type.name());
}

}  // namespace Engine
