#pragma once

#include <set>

#include "engine/object/SceneObject.h"
#include "game/flow/NodeBase.h"

// By which saves and events know them. Whoever copies a line of a level may forget to change it: that is
// told.
template <class Creators>
std::set<int> IdsOf(const Creators& creators) {
    std::set<int> ids;
    for (auto& one : creators)
        if (one && one->id && !ids.insert(one->id).second)
            Log::Error(one->sceneObject().Path(), ": another one has the id ", one->id, ", too");
    return ids;
}

// Nobody gets on from a stretch that waits for something without a creator.
inline void TellVain(const NodeBase& node, PredicateType kind, const std::set<int>& ids) {
    for (auto& next : node.nextNode)
        if (auto* entry = next->entry())
            for (auto& item : entry->enterPredicate)
                if (item.predicate == kind && !item.arg.empty() &&
                    !ids.contains(std::atoi(item.arg[0].c_str())))
                    Log::Error(node.name, " leads to ", next->name, " by what has the id ", item.arg[0],
                               ", and there is none");
}
