/*
 * Keeps one table of 32 layer names for the whole process; lookups search it in order, so the
 * lowest matching number wins.
 */
#include "engine/object/Layers.h"

#include <array>

namespace Engine {

static std::array<std::string, 32> names{"Default", "", "Ignore Raycast"};

void Layers::Name(int layer, std::string name) {
    names.at(size_t(layer)) = std::move(name);
}

const std::string& Layers::NameOf(int layer) {
    return names.at(size_t(layer));
}

int Layers::Find(const std::string& name) {
    for (size_t i = 0; i < names.size(); i++)
        if (!name.empty() && names[i] == name) return int(i);
    return -1;
}

unsigned Layers::Mask(std::initializer_list<const char*> wanted) {
    // With the names above, "Default" and "Ignore Raycast" give 1 | 4 = 5.
    unsigned mask = 0;
    for (const char* name : wanted)
        if (int layer = Find(name); layer >= 0) mask |= 1u << layer;
    return mask;
}

}  // namespace Engine
