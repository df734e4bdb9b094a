#pragma once

#include <string>
#include <typeinfo>

namespace Engine {

// "Engine::Vector3", for messages.
std::string TypeName(const char* mangled);
inline std::string TypeName(const std::type_info& type) {
    return TypeName(type.name());
}
// "MainUI::OnChildStart", of "void MainUI::OnChildStart()" or the name of a closure written in there.
std::string PlaceName(std::string signature);

}  // namespace Engine
