/*
 * Makes compiler names readable for messages: TypeName demangles type names, and PlaceName cuts a
 * signature down to its qualified function name.
 */
#include "engine/object/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>

namespace Engine {

std::string TypeName(const char* mangled) {
    int status = 0;
    char* readable = abi::__cxa_demangle(mangled, nullptr, nullptr, &status);
    std::string name = readable ? readable : mangled;
    // The demangler's buffer comes from malloc; on failure it is null, which free accepts.
    std::free(readable);
    return name;
}

std::string PlaceName(std::string signature) {
    // These go first, as the bracket in one of them would end the name at the cut below.
    for (std::string hidden : {"(anonymous namespace)::", "{anonymous}::"})
        for (size_t at; (at = signature.find(hidden)) != signature.npos;) signature.erase(at, hidden.size());
    signature = signature.substr(0, signature.find('('));
    return signature.substr(signature.rfind(' ') + 1);
}

}  // namespace Engine
