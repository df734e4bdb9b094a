/*
 * Checks the names of operations against a cached set gathered from the known classes.
 */
#include "engine/object/Operations.h"

#include <set>

#include "engine/object/Classes.h"

namespace Engine {

static std::set<std::string> AllNames() {
    std::set<std::string> names;
    for (auto& kind : Classes::Names())
        for (auto& [name, operation] : Classes::Find(kind)->operations) names.insert(name);
    return names;
}

void CheckOperation(Reader& reader, const std::string& name) {
    static std::set<std::string> known;
    // An empty name passes without a fault. A cached name costs one lookup, an unknown one a fresh
    // gathering.
    if (name.empty() || known.contains(name)) return;
    known = AllNames();  // rooms may have come since
    if (!known.contains(name)) reader.Fault("nothing answers to \"" + name + "\"");
}

}  // namespace Engine
