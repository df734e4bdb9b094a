#include "engine/object/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>

namespace Engine {

std::string TypeName(const char* mangled) {
    int status = 0;
    char* readable = abi::__cxa_demangle(mangled, nullptr, nullptr, &status);
    std::string name = readable ? readable : mangled;
    std::free(readable);
    return name;
}

}  // namespace Engine
