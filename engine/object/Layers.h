#pragma once

#include <initializer_list>
#include <string>

namespace Engine {

// 32 layers, by number and name. The game names them at start.
class Layers {
public:
    static void Name(int layer, std::string name);
    static const std::string& NameOf(int layer);
    static int Find(const std::string& name);  // -1 when unknown
    // Unknown names add nothing.
    static unsigned Mask(std::initializer_list<const char*> names);
};

}  // namespace Engine
